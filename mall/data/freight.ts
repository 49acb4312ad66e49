/*
 * Defines two freight templates, keyed by id, from four separate groups of region codes, so that
 * within a template each code is either free, charged by a row or not delivered to.
 */
import type { FreightTemplate } from '../../src/checkout/freight';

const far = ['540000', '650000', '630000', '640000', '150000', '620000'];
const near = '310000,320000,330000,340000,360000';
const others =
  '110000,120000,130000,140000,210000,220000,230000,350000,370000,410000,420000,430000,440000,450000,460000,500000,510000,520000,530000,610000';
const abroad = '710000,810000,820000';

/**
 * A `fullNumber` above 0 also switches on `isSesignatFree`; left out, both are 0. In template 2
 * the `others` rows pass 5, while the `far` rows pass nothing and so stay charged.
 */
const row = (nationalCode: string, money: number, addMoney: number, fullNumber = 0) => ({
  nationalCode,
  money,
  number: 1,
  addMoney,
  addNumber: 2,
  isSesignatFree: fullNumber ? 1 : 0,
  fullNumber,
});

/** What merchants take for sending. Cheap goods travel free only to the provinces around. */
export const freightTemplates: ReadonlyMap<number, FreightTemplate> = new Map(
  [
    {
      id: 1,
      freeShipCode: `${near},${others}`,
      nonDistributionCode: abroad,
      freightMails: far.map((code) => row(code, 15, 5)),
    },
    {
      id: 2,
      freeShipCode: near,
      nonDistributionCode: abroad,
      freightMails: [
        ...others.split(',').map((code) => row(code, 6, 2, 5)),
        ...far.map((code) => row(code, 18, 8)),
      ],
    },
  ].map((template) => [template.id, template]),
);
