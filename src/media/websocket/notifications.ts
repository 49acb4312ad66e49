/** How long a notification stays, in ms. */
const duration = 5000;

/** Asks the member once whether he wants to hear of answers. */
export function offerNotifications(): void {
  attempt(() => {
    if (Notification.permission === 'default') Notification.requestPermission();
  });
}

/** Announces what the other side has written. */
export function showNotification(body: string): void {
  attempt(() => {
    if (Notification.permission !== 'granted') return;
    const notification = new Notification('通知消息', { body });
    setTimeout(() => notification.close(), duration);
  });
}

/** The app has no notifications for pages, and Android's browsers refuse them. Nothing takes their place. */
function attempt(act: () => void): void {
  try {
    act();
  } catch {
    // The message itself is on the page.
  }
}
