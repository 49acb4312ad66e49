/*
 * Looks up a squad's sign-up and a membership by phone number and shows what the mall knows of
 * them. `lookUp` makes the state of one search: the number typed, the record found and the submit
 * that gets from one to the other. It is called once for each kind, so the two searches share no
 * state. `Block` draws the search field for either, and the result is handed in as its children.
 */
import { type Signal, signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { ask, get_datetime, toast } from 'shell';
import { Form } from '../../ui/forms/form';
import { regionText } from '../../ui/forms/regions';
import { oneAtATime } from '../../ui/one-at-a-time';
import type { SquadMember } from './sign-up';

interface SignUp {
  province: string;
  city: string;
  company: string;
  /**
   * The last entry is read as the leader and the ones before it as players, so the order must be
   * kept.
   */
  thirdSignRecodeMemberList: SquadMember[];
  createTime: number;
  paymentStatus: string;
  money: number;
}

interface Membership {
  memberName: string;
  gender: string;
  birthdate: number;
  province: string;
  city: string;
  region: string;
  cellPhone: string;
  createTime: number;
  isMember: string;
  money: number;
}

/**
 * Compared as text, so 1 and "1" both give '男'. Everything else, undefined included, gives '女'.
 */
const genderOf = (gender: string | undefined) => (String(gender) === '1' ? '男' : '女');
/**
 * The keys are text at run time, so a status 2 or "2" finds '已报名'. A status that isn't listed
 * leaves its place in the result empty.
 */
const payments: Record<string, string> = { 1: '未报名', 2: '已报名', 3: '已退款' };

/**
 * Can stand above `lookUp` because a function declaration is hoisted; as an arrow function in a
 * constant it would fail here.
 */
const signUp = lookUp<SignUp>('thirdSignRecode/getOne', { type: 1 }, '没有查到报名信息');
const membership = lookUp<Membership>('thirdMember/getOne', {}, '没有查到会员信息');

interface LookUp<Found> {
  cellPhone: Signal<string>;
  found: Signal<Found | null>;
  selectSubmit: () => Promise<void>;
}

/** The mall tells it only to the member whose phone number it is. */
function lookUp<Found>(path: string, fields: { type?: number }, none: string): LookUp<Found> {
  const cellPhone = signal('');
  const found = signal<Found | null>(null);
  const selectSubmit = oneAtATime(async () => {
    // A search without a result sets null and so removes the record found before. If the request
    // itself fails, this line isn't completed and the earlier record stays.
    found.value = (await ask<Found | null>(path, { cellPhone: cellPhone.value, ...fields })) ?? null;
    if (!found.value) toast(none, 1000);
  });
  return { cellPhone, found, selectSubmit };
}

export const Lookups = () => (
  <>
    <Block title="报名查询" of={signUp}>
      {signUp.found.value && <SignUpResult of={signUp.found.value} />}
    </Block>
    <Block title="会员查询" of={membership}>
      {membership.found.value && <MemberResult of={membership.found.value} />}
    </Block>
  </>
);

const Block = ({
  title,
  of: { cellPhone, selectSubmit },
  children,
}: {
  title: string;
  /**
   * `Block` needs only the number and the submit. Leaving `found` out lets it take both kinds of
   * search without knowing their records.
   */
  of: Pick<LookUp<unknown>, 'cellPhone' | 'selectSubmit'>;
  children: ComponentChildren;
}) => (
  <section class="tournament-card">
    <h2>{title}</h2>
    <Form class="tournament-search" submit={selectSubmit}>
      <input
        type="tel"
        aria-label={title}
        placeholder="请输入领队手机号"
        enterkeyhint="search"
        value={cellPhone}
        onInput={({ currentTarget }) => {
          // Writes into the signal that the submit reads, so the search uses the number as it
          // stands at that moment.
          cellPhone.value = currentTarget.value;
        }}
      />
    </Form>
    {children}
  </section>
);

/**
 * With six entries, places 0 to 4 are shown with name and gender and place 5 as the leader with
 * his phone number. A list of one shows the leader alone.
 */
const SignUpResult = ({ of: found }: { of: SignUp }) => (
  <ul class="tournament-result">
    <li>参赛地点：{found.province + found.city}</li>
    <li>参赛队队名：{found.company}</li>
    <li>组成人员：</li>
    {found.thirdSignRecodeMemberList.map(({ memberName, gender, cellPhone }, place, all) => (
      <li key={place}>
        {place === all.length - 1
          ? `领队姓名：${memberName} 手机号：${cellPhone}`
          : `姓名：${memberName} 性别：${genderOf(gender)}`}
      </li>
    ))}
    <li>报名时间：{get_datetime(found.createTime).date2}</li>
    <li>报名情况：{payments[found.paymentStatus]}</li>
    <li>报名金额：{found.money}元</li>
  </ul>
);

/**
 * Membership counts only when `isMember` is 1, as number or text; any other value shows '未入会'.
 */
const MemberResult = ({ of: found }: { of: Membership }) => (
  <ul class="tournament-result">
    <li>
      姓名：{found.memberName} 性别：{genderOf(found.gender)}
    </li>
    <li>出生年月：{get_datetime(found.birthdate).date2}</li>
    <li>常住地：{regionText(found)}</li>
    <li>手机号码：{found.cellPhone}</li>
    <li>入会时间：{get_datetime(found.createTime).date2}</li>
    <li>入会情况：{String(found.isMember) === '1' ? '已入会' : '未入会'}</li>
    <li>入会金额：{found.money}元</li>
  </ul>
);
