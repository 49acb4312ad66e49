/*
 * Draws the application for a shop as a form of several steps, one at a time. The steps appear
 * only once earlier answers have been taken over, so that nobody types into fields that are about
 * to be filled. All state lives in one application object that the components share: its page
 * index picks the step, and submitting goes on to the next one or, on the last, sends the whole.
 */
import './application-form.css';
import { useLayoutEffect } from 'preact/hooks';
import { back, isApp, keepUnfinished, operator, passing, ready, set_header, show } from 'shell';
import { Form } from '../../ui/forms/form';
import { DocumentLink } from '../../ui/over/document-link';
import { Awaited, needed } from '../../ui/waiting/needed';
import { type Application, shopApplication } from './application';
import { Card } from './card';
import { findApplication, isChangeable } from './find';
import type { ShopForm } from './form';
import { Option } from './option';
import { StepBehind } from './step-behind';

/** Draws the page on which somebody applies for a shop, or changes what he has sent. */
export function openApplication(form: ShopForm): void {
  // Made outside the components, so that the answers outlast each redraw and each change of step.
  const application = shopApplication(form);
  const { pageIndex, prevstep, begin, isSent } = application;
  /** Whoever has applied already can change nothing, nor send anything, until his application is there. */
  const begun = needed(async () => {
    // A record kept in passing goes before a question to the mall. Whoever has nothing to change
    // begins with null.
    const earlier = (await isChangeable())
      ? (passing.record('phoneMerchant') ?? (await findApplication()))
      : null;
    await begin(earlier);
    // Page draws the steps only for a truthy answer, and begin itself gives none.
    return true;
  });
  ready(() => {
    // On the third step this leads to the second; on the first, where the index is 0, it leaves
    // the page.
    set_header('', form.title, true, '', () => (pageIndex.value ? prevstep() : back()));
    show(<Page begun={begun} of={application} />);
    begun.ask();
  });
  // A browser loads the page anew for whoever comes back to it. He finds what he has typed.
  if (!isApp()) window.addEventListener('pagehide', () => isSent.value || keepUnfinished());
}

const Page = ({ begun, of }: { begun: ReturnType<typeof needed<boolean>>; of: Application }) =>
  begun.answer.value ? <Steps of={of} /> : <Awaited of={begun} name="入驻申请" outline="form" />;

/**
 * Steps already passed each leave one StepBehind, so the third step has two. Cards are keyed by
 * step and place, so that no card is reused for the fields of another step.
 */
function Steps({ of }: { of: Application }) {
  const { form, pageIndex, prevstep, nextstep, createshop } = of;
  const place = pageIndex.value;
  const step = form.form_data[place];
  const isLast = place === form.form_data.length - 1;
  const isFirst = place === 0;
  // Runs when the step changes, not while somebody types, and before the browser paints.
  useLayoutEffect(() => window.scrollTo(0, 0), [place]);
  // Stands below the hook, since hooks have to run in the same order on each render.
  if (!step) return null;
  return (
    <Form class="shop-application" submit={isLast ? createshop : nextstep}>
      {form.form_data.slice(0, place).map(({ groupname }) => (
        <StepBehind key={groupname} back={prevstep} />
      ))}
      <ol class="strokes" aria-label={`第${place + 1}步，共${form.form_data.length}步`}>
        {form.form_data.map(({ groupname }, at) => (
          <li key={groupname} class={at <= place ? 'done' : undefined} />
        ))}
      </ol>
      <h2>
        <i>{place + 1}</i> {step.groupname}
      </h2>
      {step.cards.map((fields, at) => (
        <Card key={`${place} ${at}`} fields={fields} of={of} />
      ))}
      {isLast && <Consent of={of} />}
      <footer class="foot-bar">
        {!isFirst && (
          <button type="button" class="before" onClick={prevstep}>
            上一步&gt;&gt;
          </button>
        )}
        <button type="submit" class="button" disabled={createshop.isBusy.value}>
          {isLast ? sendingWords(of) : '下一步'}
        </button>
      </footer>
    </Form>
  );
}

/**
 * isNew reads a plain variable that causes no redraw. That suffices because begin has set it
 * before the steps are drawn.
 */
function sendingWords({ isNew, createshop }: Application): string {
  const words = isNew() ? '创建店铺' : '修改店铺';
  return createshop.isBusy.value ? `${words}中...` : words;
}

/**
 * The consent is not among the answers checked for each step; createshop looks at it separately,
 * once no answer is lacking.
 */
const Consent = ({ of: { isAgreed } }: { of: Application }) => (
  <div class="consent">
    <Option
      isOn={isAgreed.value}
      turn={() => {
        isAgreed.value = !isAgreed.value;
      }}
    >
      我已经阅读并同意
    </Option>
    <DocumentLink path="js/ZORBU4.0.pdf">《{operator.brand}平台合作协议》</DocumentLink>
  </div>
);
