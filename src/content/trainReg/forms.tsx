/*
 * Holds the two forms of the tournament, one for a squad and one for a membership, and leads both
 * to the payment in WeChat. What is typed lives in signals of the module, so it outlasts a redraw.
 * `getOne` has to run first: it asks for the settings, starts loading the venues and has the typed
 * values kept. Each submit checks its fields, saves them, tells of the success and then pays with
 * the order number from the answer.
 */
import { signal } from '@preact/signals';
import { ask, askList, paySourceMall, say, toast, weChatPayAppId } from 'shell';
import { chooseOne } from '../../ui/forms/choose-one';
import { chooseDay } from '../../ui/forms/day-picker';
import { Form } from '../../ui/forms/form';
import { Choice, Field } from '../../ui/forms/form-rows';
import { RegionPicker } from '../../ui/forms/region-picker';
import { nowhere, type Region } from '../../ui/forms/regions';
import { keepUnsent } from '../../ui/forms/unsent';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce } from '../../ui/outcome';
import { payThroughWeChat } from '../../ui/payment/leave-for';
import { needed } from '../../ui/waiting/needed';
import { birthdateOf, checkTime, emptyField, phoneFault, squadOf, type Venue } from './sign-up';

const signAddress = needed(() => askList<Venue>('thirdSignAddress/list'));
const genders = ['男', '女'];

/** The settings of the tournament have to be there before anybody signs up. */
export async function getOne(): Promise<void> {
  await ask('thirdSignUp/getOne', { type: 1 });
  // Not awaited, so the form need not wait for the venues. `chooseVenue` asks again and does wait
  // for them.
  signAddress.ask();
  keepTyped();
}

/**
 * `getOne` can run more than once while the signals stay the same, so they are handed to
 * `keepUnsent` only the first time.
 */
let isKept = false;

/** The poster alone must not use up what was typed. */
function keepTyped(): void {
  if (isKept) return;
  isKept = true;
  // Gives each player two keys by his place, from `name0` and `gender0` to `name4` and `gender4`.
  // The number also keeps them apart from the `name` of the leader, who is spread into the same
  // object.
  const squad = rows.flatMap(({ name, gender }, place) => [
    [`name${place}`, name],
    [`gender${place}`, gender],
  ]);
  keepUnsent({ venue, company, ...leader, ...Object.fromEntries(squad) }, { of: 'squad' });
  keepUnsent({ memberName, memberGender, birthdate, region, memberPhone }, { of: 'member' });
}

/** The fee is taken by a page of the mall's server, to which WeChat leads. */
async function pay(type: 1 | 2, orderNumber: string): Promise<void> {
  // The type is 2 for a squad and 1 for a membership. It is not the `type` of the saved sign-up,
  // which is 1 for a squad.
  const fields = {
    type,
    body: '报名',
    total: 500,
    out_trade_no: orderNumber,
    balancePrice: 500,
    pay_source_mall: paySourceMall,
    p3_plat: 38,
  };
  payThroughWeChat('wxpay/thirdSignUpPayment', fields, { appid: await weChatPayAppId() });
}

const venue = signal<Venue | undefined>(undefined);
const company = signal('');
/**
 * Five players, each with signals of his own. The gender is an index into `genders` and begins at
 * 0, so a row shows '男' until it is changed.
 */
const rows = Array.from({ length: 5 }, () => ({ name: signal(''), gender: signal(0) }));
const leader = { name: signal(''), cellPhone: signal('') };

async function chooseVenue(): Promise<void> {
  await signAddress.ask();
  const venues = signAddress.answer.value ?? [];
  const names = venues.map(({ province, city }) => province + city);
  // The present choice is found by id, because the list may have been loaded anew since. Without
  // one the index is -1.
  const place = await chooseOne(
    '参赛地点',
    names,
    venues.findIndex(({ id }) => id === venue.value?.id),
  );
  // Place 0 is the first venue, so only undefined counts as no choice, and then the earlier venue
  // stays.
  if (place === undefined) return;
  venue.value = venues[place];
  // Only a warning: the venue stays chosen. `thirdSignRecode` checks the time again, since it may
  // have run out by the time the form is sent.
  const fault = venue.value && checkTime(venue.value, Date.now());
  if (fault) toast(fault, 1000);
}

const thirdSignRecode = oneAtATime(async () => {
  const [name, cellPhone] = [leader.name.value, leader.cellPhone.value];
  const chosen = venue.value;
  // A venue that isn't chosen becomes '', so it can be checked like the text fields. The names of
  // the players are not in this list.
  const empty = emptyField([
    ['参赛地点', String(chosen?.id ?? '')],
    ['参赛队队名', company.value],
    ['领队姓名', name],
    ['手机号', cellPhone],
  ]);
  // The first fault wins: an empty field, then the phone number, then the time of the venue.
  const fault = empty ?? phoneFault(cellPhone) ?? (chosen && checkTime(chosen, Date.now()));
  // The test of `chosen` also assures the compiler that `chosen.id` below exists.
  if (fault || !chosen) return toast(fault ?? '', 1000);
  // The index becomes the number that the server gets, as text: 0 for '男' is sent as "1", 1 for
  // '女' as "2".
  const squad = rows.map((row) => ({ memberName: row.name.value, gender: String(row.gender.value + 1) }));
  const fields = {
    signAddressId: chosen.id,
    company: company.value,
    name,
    cellPhone,
    thirdSignRecodeMembers: JSON.stringify(squadOf(squad, { memberName: name, cellPhone })),
    type: 1,
  };
  const { orderNumber } = await sendOnce<{ orderNumber: string }>('thirdSignRecode/save', fields, {
    wish: true,
  });
  // Awaited, so the payment begins only after the message. If saving fails, neither of them is
  // reached.
  await say('报名成功');
  await pay(2, orderNumber);
});

export const SignUpForm = () => (
  <Form class="form-rows" submit={thirdSignRecode}>
    <Choice
      label="参赛地点（必填）"
      placeholder="请选择"
      text={venue.value ? venue.value.province + venue.value.city : ''}
      choose={chooseVenue}
    />
    <Field placeholder="请输入" label="参赛队队名（必填）" text={company} />
    <h3>组成人员：</h3>
    {rows.map(({ name, gender }, place) => (
      <div key={place}>
        <Field placeholder="请输入" label="姓名（必填）" text={name} />
        <GenderRow gender={gender} />
      </div>
    ))}
    <Field placeholder="请输入" label="领队姓名（必填）" text={leader.name} />
    <Field placeholder="请输入" label="手机号（必填）" type="tel" text={leader.cellPhone} />
    <button type="submit" class="button wide" aria-busy={thirdSignRecode.isBusy.value}>
      报名交费
    </button>
  </Form>
);

const GenderRow = ({ gender }: { gender: { value: number } }) => (
  <Choice
    label="性别（必填）"
    placeholder="请选择"
    text={genders[gender.value] ?? ''}
    choose={async () => {
      // `??` keeps the old value only when nothing was chosen; with `||` the index 0 for '男' would
      // be lost.
      gender.value = (await chooseOne('性别', genders, gender.value)) ?? gender.value;
    }}
  />
);

const memberName = signal('');
/**
 * Unlike the players' rows this begins without a choice: -1 finds no name in `genders`, so the row
 * shows its placeholder and the check below finds it empty.
 */
const memberGender = signal(-1);
const birthdate = signal('');
const region = signal<Region>(nowhere);
const isChoosing = signal(false);
const memberPhone = signal('');

const thirdMember = oneAtATime(async () => {
  // `region` gets another name here, since a constant called `region` would hide the signal that
  // this very line reads.
  const { province, city, region: district, province_code, city_code, region_code } = region.value;
  const empty = emptyField([
    ['姓名', memberName.value],
    ['性别', genders[memberGender.value] ?? ''],
    ['出生年月', birthdate.value],
    ['常住地', region_code],
    ['手机号码', memberPhone.value],
  ]);
  const fault = empty ?? phoneFault(memberPhone.value);
  if (fault) return toast(fault, 1000);
  // The gender goes out as a number here, 1 or 2, and not as text as for a squad. The check above
  // has already ruled out -1, which would give 0.
  const fields = {
    memberName: memberName.value,
    gender: memberGender.value + 1,
    birthdate: birthdateOf(birthdate.value),
    cellPhone: memberPhone.value,
    province,
    city,
    region: district,
    provinceCode: province_code,
    cityCode: city_code,
    regionCode: region_code,
    detailedAddress: '',
  };
  const { orderNumber } = await sendOnce<{ orderNumber: string }>('thirdMember/saveOrUpdate', fields, {
    wish: true,
  });
  await say('提交成功');
  await pay(1, orderNumber);
});

async function chooseMonth(): Promise<void> {
  // The form keeps a month, but the picker starts from a day: '1985-03' becomes '1985-03-01', and
  // an empty field starts at '1970-01-01'.
  const start = `${birthdate.value || '1970-01'}-01`;
  const range = { from: '1940-01-01', to: '2020-12-31' };
  const day = await chooseDay({ title: '选择年月', start, ...range, isMonth: true });
  // Cuts the day off again, so '1985-03-01' is kept as '1985-03'. Without a choice the old month
  // stays.
  if (day) birthdate.value = day.slice(0, 7);
}

export const MemberForm = () => (
  <Form class="form-rows" submit={thirdMember}>
    <Field placeholder="请输入" label="姓名（必填）" text={memberName} />
    <GenderRow gender={memberGender} />
    <Choice label="出生年月（必填）" placeholder="请选择" text={birthdate.value} choose={chooseMonth} />
    <Choice
      label="常住地（必填）"
      placeholder="请选择"
      text={region.value.province + region.value.city + region.value.region}
      choose={() => {
        // Only raises the flag; the `RegionPicker` at the end of the form shares it, together with
        // `region`.
        isChoosing.value = true;
      }}
    />
    <Field placeholder="请输入" label="手机号码（必填）" type="tel" text={memberPhone} />
    <button type="submit" class="button wide" aria-busy={thirdMember.isBusy.value}>
      会费缴纳
    </button>
    <RegionPicker isOpen={isChoosing} region={region} />
  </Form>
);
