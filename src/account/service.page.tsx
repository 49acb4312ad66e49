/*
 * Lets the member ask customer service about the product he looked at last, and shows the
 * conversation so far. `questions` holds the list in the order of reading; it is fetched at the
 * start, when the page is shown again, and after each question sent. `ask` sends what stands in
 * `text` and uses the same list to find out whether a question has arrived.
 */
import { signal } from '@preact/signals';
import {
  asList,
  get_datetime,
  mallDetail,
  phoneUser,
  ready,
  send,
  set_header,
  show,
  stored,
  toast,
  whenShown,
} from 'shell';
import { keepUnsent } from '../ui/forms/unsent';
import { oneAtATime } from '../ui/one-at-a-time';
import { sendOnce } from '../ui/outcome';
import { Conversation } from '../ui/texts/conversation';
import { shownText } from '../ui/texts/kept-text';
import { Markup } from '../ui/texts/markup';
import { Said, Say } from '../ui/texts/talk';
import { WeChatHint } from '../ui/texts/we-chat-hint';
import { Awaited, needed } from '../ui/waiting/needed';
import { conversation, type Question } from './questions';

/** The product that he looked at last, which he asks about. */
const product = stored.record('source_product');

const questions = needed(async () => {
  const about = { sourch_product_id: product?.product_id ?? '', type: 1 };
  return conversation(asList<Question>(await send<unknown>('phone/user/user_problem', about)));
});
const text = signal('');

// The unsent text is kept under the product's id, and is taken up before the page is first drawn.
ready(() => {
  keepUnsent({ text }, { of: product?.product_id });
  set_header('service', '客服');
  show(<Service />);
  questions.ask();
});
whenShown(questions.ask);

/**
 * The trimmed text is what gets sent, counted and compared, so blanks around it make no
 * difference.
 */
const ask = oneAtATime(async () => {
  const content = text.value.trim();
  if (!content) return toast('请输入你遇到的问题!', 1500);
  const question = {
    user_id: phoneUser.value?.user_id,
    content,
    source_product_name: product?.product_name ?? '',
    sourch_product_id: product?.product_id ?? '',
    type: 1,
  };
  // Counted before sending, because the same words may have been asked earlier. If they stand
  // there twice now, only a third one shows that this question has arrived.
  const before = timesAsked(content);
  // The list must be fetched anew before counting, as `timesAsked` looks only at what `questions`
  // holds.
  const find = async () => {
    await questions.ask();
    return timesAsked(content) > before;
  };
  await sendOnce('phone/user/add_problem', question, { wish: true, find });
  // What still stood there would look as if it had not been sent.
  if (text.value.trim() === content) text.value = '';
  await questions.ask();
});

/**
 * Counts exact matches, and 0 as long as no list is there. The parameter hides the signal `text`
 * here.
 */
const timesAsked = (text: string) =>
  questions.answer.value?.filter(({ content }) => content === text).length ?? 0;

/**
 * The number of questions goes to `Conversation` as `newest`, so it changes when one is added.
 */
function Service() {
  const asked = questions.answer.value;
  if (!asked) return <Awaited of={questions} />;
  return (
    <div class="still-screen service">
      <Conversation newest={asked.length} isOwn>
        <ul class="talk">
          {asked.map(({ content, answer, create_time, hasTime }) => (
            <li key={create_time + content}>
              {hasTime && <time>{get_datetime(create_time, '/').date7}</time>}
              <Said by={shownText(phoneUser.value?.user_name)} face={phoneUser.value?.user_head} isOwn>
                <p class="said">{content}</p>
              </Said>
              {answer && (
                <Said by="客服" face={mallDetail.value?.logo}>
                  <Markup html={answer} class="said" />
                </Said>
              )}
            </li>
          ))}
          <li>
            <WeChatHint />
          </li>
        </ul>
      </Conversation>
      <Say text={text} label="您的问题" submit={ask} isBusy={ask.isBusy.value} />
    </div>
  );
}
