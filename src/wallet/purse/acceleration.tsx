/*
 * Offers a member ways to speed up one release by spending red packets, and sends the one he
 * picks. `quickenRelease` works out the choices from fresh figures and opens the box;
 * `accelerateRelease` sends `chosen` with the payment password and then asks for the releases
 * again. `chosen` is shared by the whole module, so it is set anew each time before the box is
 * shown.
 */
import { signal } from '@preact/signals';
import { isUnanswered, type PopUp, pop_init, say, toast } from 'shell';
import { get_starList } from '../../account/levels';
import { refreshBalances, userInfo } from '../../ui/balances/figures';
import { oneAtATime } from '../../ui/one-at-a-time';
import { isSending, lookAtRecords, sendWithPassword } from './account';
import { askForAll } from './releases';
import { type Acceleration, accelerationsOf, type Release } from './rules';

/**
 * Found by `by - 1`: a choice with `by` 3 reads 千分之三. A `by` above 4 would have no word here.
 */
const words = ['一', '二', '三', '四'];
const chosen = signal<Acceleration | undefined>(undefined);

/** Lets a member spend red packets, so that his release brings more each day. */
export const quickenRelease = oneAtATime(async (release: Release) => {
  // The balances are awaited as well, because the red packets and the star are read from
  // `userInfo` right after.
  const [levels] = await Promise.all([get_starList(), refreshBalances()]);
  const { star, user_integral } = userInfo.answer.value ?? {};
  if (user_integral === undefined) return;
  const level = levels.find(({ id }) => Number(id) === Number(star));
  // A star that matches no level gives a ceiling of 0, so nothing can be quickened.
  const ceiling = Number(level?.accelerateReleaseNumber ?? 0);
  if (release.accelerateReleaseRatio >= ceiling) return toast('已达到最大加速值', 1000);
  const choices = accelerationsOf(release, ceiling, Number(user_integral));
  // The first choice that he can afford is marked beforehand. If there is none, this is undefined,
  // and submitting only shows a message.
  chosen.value = choices.find(({ isPossible }) => isPossible);
  const box = pop_init('quickenRelease', true, undefined, '加速释放');
  box.show(
    <Choices of={choices} submit={() => accelerateRelease(release, box)} />,
    <p class="quicken-head">
      您的总红包：<b>{user_integral}</b>
      <br />
      加速释放需要抵扣红包，红包越多释放越快
    </p>,
  );
});

const accelerateRelease = oneAtATime(async ({ id }: Release, box: PopUp) => {
  if (!chosen.value) return toast('您的红包不足或已达到最大加速值', 1000);
  const form = { id, integral: chosen.value.cost };
  const look = lookAtRecords('加速可能已经生效', 'releaseRecord&tab=1');
  const path = 'phone/monoPointsRelease/accelerateRelease';
  try {
    // When it wasn't done, as when he closes the keypad, the box stays open with his choice.
    if (!(await sendWithPassword(path, form, { look }))) return;
  } catch (reason) {
    // Without an answer the release may be quicker already. The box closes and the releases are
    // asked for again, so that he doesn't pay twice from old figures. After other failures it
    // stays open for another try.
    if (isUnanswered(reason)) {
      box.hide();
      askForAll();
    }
    throw reason;
  }
  box.hide();
  askForAll();
  await say('提交加速成功');
});

const Choices = ({ of: choices, submit }: { of: Acceleration[]; submit: () => void }) => (
  <div class="quicken">
    {choices.map((choice) => (
      <button
        key={choice.by}
        type="button"
        disabled={!choice.isPossible}
        aria-pressed={chosen.value === choice}
        onClick={() => {
          chosen.value = choice;
        }}
      >
        <b>{choice.cost}红包</b>
        加速千分之{words[choice.by - 1]}
      </button>
    ))}
    <button
      type="button"
      class="button wide"
      aria-disabled={!chosen.value}
      aria-busy={isSending.value}
      onClick={submit}
    >
      {isSending.value ? '正在提交...' : '立即加速'}
    </button>
  </div>
);
