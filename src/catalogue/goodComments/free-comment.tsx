/*
 * Writes a comment on something that another page has prepared and stored. `startFreeComment`
 * reads the prepared record and shows the form, or a notice if there is none. The text lives in
 * one signal, shared by the form, the sending and `keepUnsent`.
 */
import { signal } from '@preact/signals';
import { back, Nothing, say, set_header, show, stored, toast } from 'shell';
import { rebate } from '../../ui/balances/red-packets';
import { Form } from '../../ui/forms/form';
import { keepUnsent } from '../../ui/forms/unsent';
import { oneAtATime } from '../../ui/one-at-a-time';
import type { PreparedComment } from '../prepared-comment';
import { add_comment, shortest } from './post';

const text = signal('');

export function startFreeComment(): void {
  set_header('goodComments', '写评论');
  // Only the first entry counts. A list that is absent or empty leaves `prepared` undefined, which
  // leads to the notice.
  const [prepared] = stored.list('evaluateGood') ?? [];
  keepUnsent({ text }, { of: prepared?.product_id });
  show(
    prepared ? (
      <FreeComment prepared={prepared} />
    ) : (
      <Nothing picture="speech-balloon">没有可以评论的内容</Nothing>
    ),
  );
}

/**
 * A text that is too short ends in a toast and sends nothing. After the thanks, earned red packets
 * go to `reward_init`; with 0 the page goes back by itself.
 */
const submitComment1 = oneAtATime(async (prepared: PreparedComment) => {
  if (text.value.length < shortest) return toast('评论内容不能小于6个字', 1000);
  const packets = await add_comment({ ...prepared, comment_content: text.value }, 2);
  await say('评价成功');
  if (packets) await rebate.reward_init(packets, 1);
  else back();
});

const FreeComment = ({ prepared }: { prepared: PreparedComment }) => (
  <Form class="free-comment" submit={() => submitComment1(prepared)}>
    <textarea
      value={text}
      onInput={({ currentTarget }) => {
        text.value = currentTarget.value;
      }}
      aria-label="评论内容"
      placeholder="您有什么想说的吗？留下您的想法吧"
    />
    <button type="submit" class="button wide" disabled={submitComment1.isBusy}>
      发表
    </button>
  </Form>
);
