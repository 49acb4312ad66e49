/*
 * Keeps the member's releases and the form that begins a new one. `running` fetches those under
 * way in one go for their sums, while `lists` reads the same source page by page. What may be
 * chosen follows from the member's points, the settings and the running releases, so the form
 * waits for all three. `choose` stores the pick in `chosen` and `number`, `submit` sends it, and
 * afterwards `askForAll` renews everything that the new release may have changed.
 */
import { signal } from '@preact/signals';
import { ask, dcmAdd, dcmSub, goTo, say, toast, whole } from 'shell';
import { userInfo } from '../../ui/balances/figures';
import { chooseOne } from '../../ui/forms/choose-one';
import { Form } from '../../ui/forms/form';
import { byPage, pagedRows } from '../../ui/lists/paged-list';
import { oneAtATime } from '../../ui/one-at-a-time';
import { Awaited, needed } from '../../ui/waiting/needed';
import { account, lookAtRecords, sendWithPassword, settings } from './account';
import { type Offer, offersOf, type Release, unitsOfToken } from './rules';
import { SendButton } from './send-button';

/**
 * `read` hands this to `whole` along with every release, for the running ones and for the lists
 * alike. A new required field of `Release` needs its blank value here.
 */
const blankRelease: Release = {
  id: 0,
  orderNumber: '',
  allOptionPoints: 0,
  surplusOptionPoints: 0,
  releaseRatio: 0,
  accelerateReleaseRatio: 0,
  releaseEndTime: 0,
  releasedDays: 0,
  monoCertificate: 0,
  createTime: 0,
};
const path = 'phone/monoPointsRelease/page';
/**
 * The mall may send null in place of an empty list; both come out as an empty array.
 */
const read = (sent: Release[] | null) => (sent ?? []).map((release) => whole(blankRelease, release));

/** All releases that are under way, for their sums. */
export const running = needed(async () => {
  // Type 1 stands for releases under way. A single page of up to 10000 rows spares the sums from
  // paging.
  const question = { type: 1, page: 1, perpage: 10000 };
  return read((await ask<{ records: Release[] | null } | null>(path, question))?.records ?? null);
});

export function sumsOf(releases: Release[]) {
  // Adds with `dcmAdd` instead of a plus sign, so that decimal fractions don't gather binary
  // rounding errors. No releases give 0.
  const sum = (part: (release: Release) => number) =>
    releases.reduce((total, release) => dcmAdd(total, part(release)), 0);
  // Two releases of 1000 and 100 points with 700 and 70 left give 1100 for `all`, 770 for
  // `surplus` and 330 for `released`. For `tokens` the units are added first and divided once, so
  // rounding to four places comes last; the result is text, such as '0.0000' for no releases.
  return {
    all: sum(({ allOptionPoints }) => allOptionPoints),
    surplus: sum(({ surplusOptionPoints }) => surplusOptionPoints),
    released: sum((release) => dcmSub(release.allOptionPoints, release.surplusOptionPoints)),
    tokens: (sum(({ monoCertificate }) => monoCertificate) / unitsOfToken).toFixed(4),
  };
}

const get_releaseRecord = (type: 1 | 2) => {
  const load = byPage<Release>(path, () => ({ type }));
  // The pages pass through `read` like the running releases do, so a row can rely on the same
  // fields wherever it comes from.
  return pagedRows(async (from, count) => read(await load(from, count)));
};
/** The same as lists: those that are under way, and those that have ended. */
export const lists = [get_releaseRecord(1), get_releaseRecord(2)] as const;

/** What the form needs. All of it is asked for anew whenever a release has begun or changed. */
export const askForAll = () =>
  Promise.all([userInfo.renew(), running.renew(), settings.ask(), ...lists.map((list) => list.reload())]);

/**
 * The offer as a whole, since the form needs its text and the request its value. Null means that
 * nothing is chosen.
 */
const chosen = signal<Offer | null>(null);
/** The same as a form keeps it, which `sendWithPassword` empties. */
const number = signal('');
// Ties the two together: when `number` is emptied after sending, the choice disappears from the
// form too, and the same offer can't be sent again without choosing it anew.
number.subscribe((text) => {
  if (!text) chosen.value = null;
});

function offers(): Offer[] {
  const held = userInfo.answer.value?.points_held ?? 0;
  // Without the settings or the running releases nothing is offered, because both have a say in
  // it: a running release of 100, for example, rules out the trial offer. Missing points merely
  // count as 0.
  if (!settings.answer.value || !running.answer.value) return [];
  return offersOf(Number(held), settings.answer.value, running.answer.value, Date.now());
}

async function choose(): Promise<void> {
  const offered = offers();
  if (!offered.length) return toast('没有可选的额度数', 1000);
  const texts = offered.map(({ text }) => text);
  const place = await chooseOne(
    '选择需要释放的额度数',
    texts,
    offered.findIndex(({ value }) => value === chosen.value?.value),
  );
  // If the member chooses nothing, the index becomes -1, which finds no offer, and the earlier
  // choice stays.
  const offer = offered[place ?? -1];
  if (!offer) return;
  number.value = String(offer.value);
  chosen.value = offer;
}

const submit = oneAtATime(async () => {
  // The offers are worked out anew at this moment, so a trial that has ended since the form was
  // drawn no longer counts.
  if (!offers().length) return toast('额度总数小于1000，不能释放通证', 1000);
  if (!chosen.value) return toast('请选择需要释放的额度数', 1000);
  // The amount comes from the chosen offer. `number` goes along below only so that it can be
  // emptied.
  const form = { allOptionPoints: chosen.value.value };
  const look = lookAtRecords('释放可能已经开始', 'releaseRecord&tab=1');
  try {
    if (!(await sendWithPassword('phone/monoPointsRelease/save', form, { look, number }))) return;
  } finally {
    // Also runs when sending was given up or failed, since a release may have begun even without a
    // clear answer. Nobody waits for it, so the message of success isn't held up.
    askForAll();
  }
  await say('释放通证成功');
});

/** Begins to turn a part of the quota that the member holds into tokens. */
export function ReleaseForm() {
  // Finds the first answer still lacking. When it arrives the form is drawn again and turns to the
  // next one, until all three are there.
  const missing = [userInfo, running, settings].find(({ answer }) => !answer.value);
  if (missing) return <Awaited of={missing} name="释放通证" outline="amount" />;
  const held = userInfo.answer.value?.points_held ?? 0;
  const { all, surplus, released, tokens } = sumsOf(running.answer.value ?? []);
  const figures: [string, number | string][] = [
    ['可释放的额度数：', all],
    ['正在释放额度数：', surplus],
    ['已释放的额度数：', released],
    ['已获得的通证数：', tokens],
  ];
  return (
    <Form class="value-form" submit={submit}>
      <fieldset disabled={submit.isBusy.value}>
        <section class="value-card token-figures">
          <button type="button" class="go" onClick={() => goTo(`wallet?type=points_held&param=${held}`)}>
            持有的额度总数：<b>{held}</b>
          </button>
          {figures.map(([name, figure]) => (
            <p key={name}>
              {name}
              <b>{figure}</b>
            </p>
          ))}
        </section>
        <section class="value-card">
          <label>
            <span>选择释放额度数：</span>
            <button type="button" class="token-choice go" onClick={choose}>
              {chosen.value?.text ?? <span>请选择需要释放的额度数</span>}
            </button>
          </label>
        </section>
        <SendButton name="开始释放通证" isReady={offers().length > 0} />
      </fieldset>
      <p class="notice">
        通证是按千分之一来释放，通证的价格会变化，但是每天释放的通证价值不变，就会出现每天释放出来的通证数量是不一样的
      </p>
    </Form>
  );
}

/** Tokens that one release has brought, day by day. */
export const get_releaseDetail = (orderNumber: string) =>
  byPage<{ id: number; createTime: number; amount: number }>('monoApplyTransfer/page', () => ({
    orderNumber,
    target: account.answer.value?.monoAccount,
  }));
