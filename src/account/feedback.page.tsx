/*
 * Takes a visitor's text with up to four pictures and sends them as one report. The field and the
 * pictures keep their state at module level, because the submit button sits in the header, outside
 * the form, and `submitFeedback` reads both from there.
 */
import { signal } from '@preact/signals';
import { $_GET, back, paySourceMall, ready, say, set_header, show, toast } from 'shell';
import { PictureStrip } from '../ui/forms/picture-strip';
import { keepUnsent } from '../ui/forms/unsent';
import { uploads } from '../ui/forms/uploads';
import { oneAtATime } from '../ui/one-at-a-time';
import { sendOnce } from '../ui/outcome';
import { keptText } from '../ui/texts/kept-text';

/**
 * Counted as string length counts, in UTF-16 units, so most emoji take two or more.
 */
const most = 500;

const content = signal('');
/**
 * The heading in `Feedback` names the same limit of 4, so the two have to change together.
 */
const pictures = uploads({ limit: 4, folder: $_GET.icon ? 'pellin_icon/' : 'feedback/' });

ready(() => {
  keepUnsent({ content }, { files: { pictures } });
  set_header('feedback', '意见反馈', true, <Submit />);
  show(<Feedback />);
});

const submitFeedback = oneAtATime(async () => {
  // Pictures alone are not enough: without text nothing is sent.
  if (!content.value) return toast('请输入您的建议!', 1500);
  // The addresses are awaited first, since the report carries them joined by commas. If that
  // fails, no report goes out.
  const report = {
    source_product_name: (await pictures.addresses()).join(),
    content: keptText(content.value),
    type: 2,
    state: 1,
    pay_source_mall: paySourceMall,
  };
  // Pictures that are sent again have other addresses.
  await sendOnce('phone/user/add_problem', report, { wish: content.value });
  await say('提交成功');
  back();
});

/** A text that is too long is taken back as a whole, not cut. */
function changeTextarea({ currentTarget: field }: { currentTarget: HTMLTextAreaElement }): void {
  // A refused text leaves the signal as it was, so nothing would redraw the field. It has to be
  // set back by hand.
  if (field.value.length <= most) content.value = field.value;
  else field.value = content.value;
}

const Submit = () => (
  <button
    type="button"
    class="submit"
    disabled={submitFeedback.isBusy.value}
    onClick={() => submitFeedback()}
  >
    {submitFeedback.isBusy.value ? '提交中...' : '提交'}
  </button>
);

const Feedback = () => (
  <div class="feedback">
    <section>
      <textarea
        value={content}
        aria-label="您的建议"
        placeholder="请描述您使用系统时的问题和建议，对产品有什么建议也可以发送给我们，欢迎您给我们提意见，谢谢！"
        // What is typed in Latin letters on the way to a Chinese character does not count yet.
        onInput={(event) => event.isComposing || changeTextarea(event)}
        onCompositionEnd={changeTextarea}
      />
      <p class="count">
        {content.value.length}/{most}
      </p>
    </section>
    <p class="promise">客服将在48小时内与您联系</p>
    <section>
      <h2>上传照片（最多4张）</h2>
      <PictureStrip of={pictures} />
    </section>
  </div>
);
