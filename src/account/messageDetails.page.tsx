import {
  $_GET,
  askRecord,
  get_datetime,
  goTo,
  ignoreRefusal,
  isApp,
  pageNamedBy,
  ready,
  recountUnread,
  replaceable,
  send,
  set_header,
  show,
} from 'shell';
import { Markup } from '../ui/texts/markup';
import { Awaited, needed } from '../ui/waiting/needed';
import type { Dynamic } from './message/records';

const { id } = $_GET;

interface Details extends Dynamic {
  /** Somebody has written it to this member alone: it brings its own greeting. */
  update_id?: number | string | null;
}

const messageDetails = needed(async () => {
  const details = await askRecord<Details>('phone/dynamic/find_dynamic_detail', { id });
  isRead().catch(ignoreRefusal);
  return details;
});

ready(() => {
  set_header('messageDetails', '平台通知');
  show(<Message />);
  messageDetails.ask();
});

async function isRead(): Promise<void> {
  await send('phone/dynamic/update_dynamic', { id });
  await recountUnread();
}

const stepBack = replaceable.back;

/** It leads to the messages also when somebody has come here from elsewhere, as he can in a browser. */
replaceable.back = () => {
  const isFromMessages = isApp() || pageNamedBy(document.referrer).startsWith('message.html');
  if (isFromMessages) stepBack();
  else goTo('message', 'replace');
};

function Message() {
  const message = messageDetails.answer.value;
  if (!message) return <Awaited of={messageDetails} name="消息" />;
  return (
    <article class="message-details">
      <h2>{message.title || '商城动态'}</h2>
      <time>{get_datetime(Number(message.create_time), '/').date6}</time>
      {!message.update_id && <p>亲爱的用户：</p>}
      <Markup html={message.content ?? ''} />
    </article>
  );
}
