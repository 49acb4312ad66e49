import { notify } from './notifications';

/** A host of its own, since a browser opens few connections to each, and the wait for a message keeps one. */
const next = `http://texts.localhost:${location.port}/admin/sms/next_message.shtml`;

/** Shows the text messages that the mall sends, such as the codes that confirm a number. */
export async function receiveTexts(): Promise<void> {
  const reply = await fetch(next)
    .then((answer) => answer.json())
    .catch(() => undefined);
  if (reply?.status === '0') notify({ from: 'sms', title: '信息', text: reply.data });
  setTimeout(receiveTexts, reply?.status === '0' ? 0 : 3000);
}
