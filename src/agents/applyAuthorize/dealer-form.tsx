/*
 * Lets a member apply to become a dealer, or change an application that was refused. The fields
 * are module-level signals, so what was typed outlives the component; `readyData` fills them on
 * the first mount only. Submitting checks the fields, builds one request from them and the old
 * record, sends it, and then renews `application`, from which the form also takes its record.
 * `isSent` keeps the button disabled after a success until the form is mounted again.
 */
import { signal, useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { phoneUser, say, toast } from 'shell';
import { chooseOne } from '../../ui/forms/choose-one';
import { Form } from '../../ui/forms/form';
import { Choice, Field, Row } from '../../ui/forms/form-rows';
import { RegionPicker } from '../../ui/forms/region-picker';
import { isWhole, nowhere, type Region, regionText } from '../../ui/forms/regions';
import { keepUnsent } from '../../ui/forms/unsent';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce } from '../../ui/outcome';
import { application, dealerCriteria, getOne, isSent } from './application';
import { Figures } from './figures';
import type { Area, DealerApplication } from './records';
import { areaNames, areasOf, targets } from './rules';

const userName = signal('');
const idCardNo = signal('');
const userPhone = signal('');
const region = signal<Region>(nowhere);
const areaType = signal<Area>(3);

const criteria = dealerCriteria();

/**
 * Worked out anew at each call, because the user may be loaded or change level later. Without a
 * user the level counts as 0, which leaves only [3].
 */
const areas = () => areasOf(Number(phoneUser.value?.user_star_level ?? 0));

let hasBegun = false;

/** Begins with what was refused, or with the largest area that his level allows. */
function readyData(record: DealerApplication | null): void {
  // What he sent from here earlier may have been refused since.
  isSent.value = false;
  // The effect runs at every mount. Without this guard a second mount would write the record over
  // what he has typed since.
  if (hasBegun) return;
  hasBegun = true;
  // The list has its largest area first, so level 4 begins with 4, a city. For a refused
  // application the record's own area replaces this below.
  areaType.value = areas()[0] ?? 3;
  if (record) {
    userName.value = record.userName;
    idCardNo.value = record.idCardNo;
    userPhone.value = record.userPhone;
    areaType.value = record.areaType;
    region.value = {
      province: record.province,
      city: record.city,
      region: record.county,
      province_code: record.provinceCode,
      city_code: record.cityCode,
      region_code: record.countyCode,
    };
  }
  // Comes after the fields have their starting values. The identity card number is handed over
  // apart from the rest, under `secret`, and the record's id tells which application the values
  // belong to; it is undefined for a first one.
  keepUnsent({ userName, userPhone, region, areaType }, { secret: { idCardNo }, of: record?.id });
  criteria.ask();
}

/**
 * Gives the message for the first field that lacks something, in the order tested here, or
 * undefined when the form is complete. Blanks alone count as nothing.
 */
function missing(): string | undefined {
  if (!userName.value.trim()) return '请输入您的姓名';
  if (!idCardNo.value.trim()) return '请输入您的身份证号码';
  if (!userPhone.value.trim()) return '请输入您的手机号码';
  if (!isWhole(region.value)) return '请选择地址';
}

const f_submit = oneAtATime(async (record: DealerApplication | null) => {
  const fault = missing();
  if (fault) return toast(fault, 1000);
  // The picker calls the smallest part `region`, while the request and the record call it
  // `county`; the names change here and, the other way round, in `readyData`.
  const { province, city, region: county, province_code, city_code, region_code } = region.value;
  const request = {
    userName: userName.value,
    idCardNo: idCardNo.value,
    userPhone: userPhone.value,
    areaType: areaType.value,
    ...levelOf(record),
    province,
    city,
    county,
    provinceCode: province_code,
    cityCode: city_code,
    countyCode: region_code,
    // What was refused is to be looked at again.
    ...(record && { id: record.id, examine: 1 }),
  };
  // Asks whether the application has arrived, for `sendOnce`. That a record exists would prove
  // nothing, since a refused one is there already with `examine` 3; only 1 shows that the new one
  // is waiting.
  const isThere = async () => Number((await getOne())?.examine) === 1;
  await sendOnce('phone/applicationDistributionAuthorization/saveOrUpdate', request, { find: isThere });
  // Set before the message and the renewal, so that the button is still disabled when `f_submit`
  // is no longer busy.
  isSent.value = true;
  await say('提交申请成功');
  // Who has changed what was refused still has it before him.
  await application.renew();
});

/**
 * What the record holds goes before the user's present values, so a changed application keeps the
 * level and account it was made with. The form shows the same values that it sends.
 */
const levelOf = (record: DealerApplication | null) => ({
  starName: record?.starName ?? phoneUser.value?.user_star_name,
  starId: record?.starId ?? phoneUser.value?.user_star,
  userAccount: record?.userAccount ?? phoneUser.value?.user_account,
});

async function chooseArea(): Promise<void> {
  const names = areas().map((area) => areaNames[area]);
  const place = await chooseOne('请选择区域类型', names, areas().indexOf(areaType.value));
  // When nothing is chosen, `place ?? -1` finds no area and the present one stays. With [4, 3],
  // place 1 gives 3.
  areaType.value = areas()[place ?? -1] ?? areaType.value;
}

/**
 * The record is null for a first application. `f_submit` gets the same record, and its id makes
 * the request a change instead of a new application.
 */
export function DealerForm() {
  const record = application.answer.value?.record ?? null;
  const isPicking = useSignal(false);
  useEffect(() => readyData(record), []);
  const { starName, userAccount } = levelOf(record);
  return (
    <Form class="dealer-form" submit={() => f_submit(record)}>
      <section class="form-rows">
        <Field label="姓名" text={userName} placeholder="请输入您的姓名" autocomplete="name" />
        <Field label="身份证号码" text={idCardNo} placeholder="请输入您的身份证号码" autocomplete="off" />
        <Field
          label="手机号码"
          text={userPhone}
          placeholder="请输入您的手机号码"
          inputMode="tel"
          autocomplete="tel-national"
        />
        <Choice
          label="地址"
          placeholder="请选择地址"
          text={regionText(region.value)}
          choose={() => {
            isPicking.value = true;
          }}
        />
        <Choice
          label="经销区域"
          placeholder="请选择区域类型"
          text={areaNames[areaType.value]}
          choose={chooseArea}
        />
        <Row label="级别">{starName}</Row>
        <Row label="会员账号">{userAccount}</Row>
      </section>
      <Figures title="经销商申请标准" names={['已完成', '待完成']} of={criteria} target={targets.month} />
      <button type="submit" class="button save" disabled={f_submit.isBusy.value || isSent.value}>
        {isSent.value ? '已提交，审核中' : '提交申请'}
      </button>
      <RegionPicker isOpen={isPicking} region={region} />
    </Form>
  );
}
