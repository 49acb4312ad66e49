import { type Amount, dcmAdd } from '../shell/values/money';

/** What the merchant takes for sending goods, by province. Codes are those of the provinces, joined by ",". */
export interface FreightTemplate {
  id: number;
  freeShipCode: string;
  nonDistributionCode: string;
  freightMails: FreightRow[];
}

interface FreightRow {
  nationalCode: string;
  /** For so many pieces, and for every further so many. */
  money: Amount;
  number: number;
  addMoney: Amount;
  addNumber: number;
  /** 1: free from `fullNumber` pieces on. */
  isSesignatFree: number;
  fullNumber: number;
}

/** Where a product is not delivered, the mall asks for this much. */
const notDelivered = 999;

/** The freight of goods that go to a province. A line without a template, or whose template is silent, travels free. */
export const freightOf = (
  lines: readonly { freight_id?: number; product_number: number }[],
  templates: ReadonlyMap<string, FreightTemplate>,
  province?: Amount,
): number =>
  lines
    .map(({ freight_id, product_number }) => {
      const template = templates.get(String(freight_id));
      return template && province ? freightBy(template, String(province), Number(product_number)) : 0;
    })
    .reduce<number>(dcmAdd, 0);

function freightBy(template: FreightTemplate, province: string, count: number): number {
  const names = (codes: string | null) => (codes ?? '').split(',').some((code) => code.trim() === province);
  if (names(template.freeShipCode)) return 0;
  if (names(template.nonDistributionCode)) return notDelivered;
  const row = (template.freightMails ?? [])
    .filter(({ nationalCode }) => String(nationalCode) === province)
    .pop();
  if (!row || (Number(row.isSesignatFree) === 1 && count >= Number(row.fullNumber))) return 0;
  const more = Math.max(count - Number(row.number), 0);
  const steps = Number(row.addNumber) > 0 ? Math.ceil(more / Number(row.addNumber)) : 0;
  return dcmAdd(row.money || 0, Number(row.addMoney || 0) * steps);
}
