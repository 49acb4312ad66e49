/*
 * Keeps the phone's notifications in signals and draws them, as a banner for the newest one or as
 * a list while the area is open. `notify` puts a message into both the list and the banner;
 * tapping a card takes it off the list, ends the banner, closes the area and hands the message to
 * `open`. Messages are told apart by object identity, so two with equal content remain two.
 */
import { signal } from '@preact/signals';
import { AppIcon } from './icons';
import './notifications.css';

export interface Notification {
  from: 'mall' | 'sms';
  title: string;
  text: string;
  /** What the mall's server sent along with a push message. */
  payload?: unknown;
}

export const notifications = signal<Notification[]>([]);
/** The one that has just arrived, shown on top of the screen for a while. */
const latest = signal<Notification | undefined>(undefined);
export const isAreaOpen = signal(false);

export function notify(notification: Notification): void {
  notifications.value = [notification, ...notifications.value];
  latest.value = notification;
  setTimeout(() => {
    // A newer message may have taken the banner by now. Its own timer ends it then, so this one
    // must leave it alone.
    if (latest.value === notification) latest.value = undefined;
  }, 5000);
}

export function clearNotifications(from?: Notification['from']): void {
  // Without `from` the condition is falsy for each message and the list empties; with 'sms' only
  // those from 'mall' stay.
  notifications.value = notifications.value.filter((notification) => from && notification.from !== from);
  if (latest.value && !notifications.value.includes(latest.value)) latest.value = undefined;
}

interface Props {
  open: (notification: Notification) => void;
}

export function Notifications({ open }: Props) {
  const tap = (notification: Notification) => {
    notifications.value = notifications.value.filter((other) => other !== notification);
    latest.value = undefined;
    isAreaOpen.value = false;
    open(notification);
  };
  if (!isAreaOpen.value) return latest.value && <Card of={latest.value} tap={tap} isBanner />;
  return (
    <section class="notifications" aria-label="通知中心">
      <header>
        <b>通知</b>
        <button type="button" onClick={() => clearNotifications()}>
          全部清除
        </button>
      </header>
      {notifications.value.map((notification) => (
        <Card of={notification} tap={tap} key={notification} />
      ))}
      {!notifications.value.length && <p>没有新通知</p>}
      <button type="button" class="fold" aria-label="收起" onClick={() => (isAreaOpen.value = false)} />
    </section>
  );
}

function Card(props: { of: Notification; tap: (notification: Notification) => void; isBanner?: boolean }) {
  const { from, title, text } = props.of;
  return (
    <button
      type="button"
      class={props.isBanner ? 'notification banner' : 'notification'}
      onClick={() => props.tap(props.of)}
    >
      <AppIcon name={from} />
      <span>
        <b>{title}</b>
        {text}
      </span>
      <small>现在</small>
    </button>
  );
}
