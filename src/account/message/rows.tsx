import { get_datetime, htmlDecodeJQ, return_newsrc } from 'shell';
import { Price } from '../../ui/goods/price';
import { Picture } from '../../ui/pictures/picture';
import { shownText } from '../../ui/texts/kept-text';
import { openArticle, openMessage } from './lists';
import { type Dynamic, type Entry, isUnread, type Notice, paymentPage, shortTime } from './records';

export const NoticeCard = ({ notice }: { notice: Notice }) =>
  Number(notice.mould_id) === 1 ? <PaymentRequest notice={notice} /> : <Article notice={notice} />;

/** A friend has asked the member to pay an order. */
function PaymentRequest({ notice }: { notice: Notice }) {
  const [{ title, content, money } = {}] = notice.entries;
  return (
    <button type="button" class="request" onClick={() => openMessage(paymentPage(notice))}>
      <span class="headline">
        <b>{title}</b>
        <em>{isUnread(notice) ? '未查看' : '已查看'}</em>
      </span>
      <strong>{shownText(content)}</strong>
      <Price amount={Number(money ?? Number.NaN)} />
      <span class="foot">
        查看详情
        <time>{get_datetime(Number(notice.create_time), '/').date6}</time>
      </span>
    </button>
  );
}

/** Since then the operator cuts the wide pictures to one shape. Older ones keep their own. */
const sameShapeSince = new Date(2019, 10, 29).getTime();

function Article({ notice }: { notice: Notice }) {
  const [first = {}, ...others] = notice.entries;
  const open = ({ url = '' }: Partial<Entry>) => openArticle(notice, url);
  const title = (
    <b class="two-lines">
      {isUnread(notice) && <UnreadDot />}
      {first.title}
    </b>
  );
  return (
    <div class={`article ${others.length ? 'many' : ''}`}>
      <button type="button" class="first" onClick={() => open(first)}>
        {first.image &&
          (Number(notice.create_time) > sameShapeSince ? (
            <Picture src={first.image} width={351} height={159} />
          ) : (
            <img src={return_newsrc(first.image)} alt="" loading="lazy" />
          ))}
        {title}
        {!others.length && first.content && <span class="two-lines">{first.content}</span>}
      </button>
      {others.map((entry, place) => (
        <button key={place} type="button" class="other" onClick={() => open(entry)}>
          <span class="two-lines">{entry.title}</span>
          {entry.image && <Picture src={entry.image} width={48} height={48} />}
        </button>
      ))}
    </div>
  );
}

export const DynamicCard = ({ dynamic }: { dynamic: Dynamic }) => (
  <button type="button" class="dynamic" onClick={() => openMessage(`messageDetails?id=${dynamic.id}`)}>
    <span class="headline">
      {isUnread(dynamic) && <UnreadDot />}
      <b>{dynamic.title || '商城动态'}</b>
      <time>{shortTime(dynamic.create_time)}</time>
    </span>
    <span class="content">{htmlDecodeJQ(dynamic.content ?? '')}</span>
  </button>
);

const UnreadDot = () => <i class="unread" role="img" aria-label="未读" />;
