import { effect, signal } from '@preact/signals';
import { phoneUser } from '../member/session';
import { beside } from '../server/missing';
import { passOver } from '../server/refusal';
import { askList } from '../server/requests';
import { paySourceMall } from '../settings';
import { stored } from '../storage';
import type { Counts } from './unread-badges';

export const noRead_data = signal<Counts[]>([]);

/** Brings the numbers of unread messages up to date. They are fetched again once a page has removed the stored ones. */
export const getNoRead = beside(async () => {
  if (!phoneUser.value) return;
  const known = stored.list('noReadData');
  if (known) {
    noRead_data.value = known;
    return;
  }
  const question = { addressee: phoneUser.value.user_id, pay_source_mall: paySourceMall };
  noRead_data.value = await askList<Counts>('phone/dynamic/find_unread_dynamic', question).catch(passOver);
  stored.set('noReadData', noRead_data.value);
});

/** The same after a message has been read. The tab bars of the other pages follow. */
export function recountUnread(): Promise<void> {
  stored.remove('noReadData');
  return getNoRead();
}

/** Shows what other pages learn, and nothing to a guest. */
export function followUnread(): void {
  effect(() => {
    if (!phoneUser.value) noRead_data.value = [];
  });
  window.addEventListener('storage', ({ key }) => {
    const news = key === 'noReadData' && stored.list(key);
    if (news) noRead_data.value = news;
  });
}
