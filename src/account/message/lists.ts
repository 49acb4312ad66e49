import { computed, signal } from '@preact/signals';
import { $_GET, askList, goTo, ignoreRefusal, recountUnread, send, stored, toast, toPage } from 'shell';
import { byOffset, type PagedRows, pagedRows } from '../../ui/lists/paged-list';
import { oneAtATime } from '../../ui/one-at-a-time';
import { outcome } from '../../ui/outcome';
import { confirm } from '../../ui/over/dialog';
import { remembered } from '../../ui/remembered';
import { type Dynamic, isShown, isUnread, type Notice, readNotice, type SentNotice } from './records';

export const names = ['通知', '动态', '物流'];

/** The mall, asked the same again, answers anew. */
const anew = () => ({ unixtime: Date.now() });

export const notices = pagedRows<Notice>(
  async (x, y) => {
    const sent = await askList<SentNotice>('phone/dynamic/find_notice', { y, x, ...anew() });
    return sent.map(readNotice);
  },
  { keep: (rows) => rows.filter(isShown) },
);

const dynamics = (type: number) =>
  pagedRows(byOffset<Dynamic>('phone/dynamic/find_dynamic', () => ({ type, status: 1, ...anew() })));

/** News of the mall, and of parcels, by their tabs. */
export const dynamic: Record<number, PagedRows<Dynamic>> = { 1: dynamics(1), 2: dynamics(3) };

interface Message {
  id: number;
  is_read: number;
}

const listIn = (tab: number) => (dynamic[tab] ?? notices) as PagedRows<Message>;

/** The page that a message has led to may open this one anew. */
const last = stored.take('message_index');
const wanted = Number($_GET.key ?? last);
/** The tab that the page was asked to begin with, or the one that the member has left. */
export const tab = remembered('tab', names[wanted] ? wanted : 0);

export const isEditing = signal(false);
/** The ids of the messages of this tab that are ticked. */
const chosen = signal<readonly number[]>([]);
const rows = computed(() => listIn(tab.value).rows.value);
const chosenRows = computed(() => rows.value.filter(({ id }) => chosen.value.includes(id)));

export const isEmpty = computed(() => !rows.value.length);
export const isChosen = (id: number) => chosen.value.includes(id);
export const areAllChosen = computed(() => chosenRows.value.length === rows.value.length);

export function choose(id: number): void {
  chosen.value = isChosen(id) ? chosen.value.filter((other) => other !== id) : [...chosen.value, id];
}

function stopEditing(): void {
  isEditing.value = false;
  chosen.value = [];
}
// Nobody deletes what he has ticked on another tab.
tab.subscribe(stopEditing);

export function header_right_touch(): void {
  if (isEditing.value) stopEditing();
  else isEditing.value = true;
}

export function header_left_touch(): void {
  chosen.value = areAllChosen.value ? [] : rows.value.map(({ id }) => id);
}

/** What is ticked, for an answer that may come when the member looks at another tab. */
const ticked = () => ({
  list: listIn(tab.value),
  areNotices: tab.value === 0,
  ids: chosenRows.value.map(({ id }) => id),
});

export const isRead = oneAtATime(async () => {
  const { list, areNotices, ids } = ticked();
  if (!ids.length) return toast('请选择需要标记的消息!', 1000);
  const marking = areNotices
    ? send('phone/dynamic/update_notice', { notice_id: ids.join(), is_read: 1 })
    : send('phone/dynamic/update_dynamic', { id: ids.join() });
  const find = async () => (await list.findNow()).every((row) => !isUnread(row) || !ids.includes(row.id));
  await outcome(marking, { find }).finally(() => renewList(list));
  finish(
    '标记成功',
    list,
    list.rows.value.map((row) => (ids.includes(row.id) ? { ...row, is_read: 1 } : row)),
  );
});

export const doneDel = oneAtATime(async () => {
  const { list, areNotices, ids } = ticked();
  if (!ids.length) return toast('请选择需要删除的消息!', 1000);
  if (!(await confirm('确定删除这些信息吗?'))) return;
  const deleting = areNotices
    ? send('phone/dynamic/update_notice', { notice_id: ids.join(), status: 2 })
    : send('phone/dynamic/delete_dynamic', { id: ids.join(), status: 2 });
  const find = async () => !(await list.findNow()).some(({ id }) => ids.includes(id));
  await outcome(deleting, { find }).finally(() => renewList(list));
  finish(
    '删除成功',
    list,
    list.rows.value.filter(({ id }) => !ids.includes(id)),
  );
});

/** Whatever became of them, the page shows what the mall says. */
function renewList(list: PagedRows<Message>): void {
  list.reload();
  recountUnread();
}

/** Until then it shows at once what has become of the messages. */
function finish(news: string, list: PagedRows<Message>, rows: Message[]): void {
  toast(news, 1000);
  list.rows.value = rows;
  if (list === listIn(tab.value)) stopEditing();
}

export function openMessage(address: string): void {
  stored.set('message_index', String(tab.value));
  goTo(address);
}

/** The next page tells the mall which notice was opened. Here it counts as read at once. */
export function openArticle({ id }: Notice, address: string): void {
  stored.set('dataId', String(id));
  notices.rows.value = notices.rows.value.map((row) => (row.id === id ? { ...row, is_read: 1 } : row));
  if (toPage(null, '', address, 1)) openMessage(address);
  else tellOpened().then(recountUnread);
}

/** Tells the mall which notice was opened, where no other page has begun that would have done so. */
async function tellOpened(): Promise<void> {
  const notice_id = stored.text('dataId');
  if (!notice_id) return;
  const isTold = send('phone/dynamic/update_notice', { notice_id, is_read: 1 });
  await isTold.then(() => stored.remove('dataId')).catch(ignoreRefusal);
}

/** Brings the page up to date for a member who comes back to it. */
export async function renew(): Promise<void> {
  stored.remove('message_index');
  await tellOpened();
  recountUnread();
  await Promise.all([notices, ...Object.values(dynamic)].map((list) => list.reload()));
}
