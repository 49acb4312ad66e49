/** Line icons on a field of 24. */
const lines = {
  back: 'M15 5l-7 7 7 7',
  home: 'M4 11l8-7 8 7v8a1 1 0 0 1-1 1h-4v-6H9v6H5a1 1 0 0 1-1-1z',
  restart: 'M20 12a8 8 0 1 1-2.5-5.8M20 4v5h-5',
  close: 'M6 6l12 12M18 6L6 18',
  more: 'M4.2 12a.8.8 0 1 0 1.6 0a.8.8 0 1 0-1.6 0M11.2 12a.8.8 0 1 0 1.6 0a.8.8 0 1 0-1.6 0M18.2 12a.8.8 0 1 0 1.6 0a.8.8 0 1 0-1.6 0',
  activity: 'M4 13h4l2-7 4 12 2-5h4',
  notice: 'M6 17V11a6 6 0 0 1 12 0v6M4 17h16M10 20h4',
  payment: 'M7 5l5 6 5-6M12 11v8M8 12h8M8 15.5h8',
  parcel: 'M4 8l8-4 8 4v8l-8 4-8-4zM4 8l8 4 8-4M12 12v8',
  send: 'M4 12l16-7-6 15-3-6z',
  bag: 'M6 8h12l1 11a1 1 0 0 1-1 1H6a1 1 0 0 1-1-1zM9 10V7a3 3 0 0 1 6 0v3',
  chat: 'M4 6.5A1.5 1.5 0 0 1 5.5 5h13A1.5 1.5 0 0 1 20 6.5v8a1.5 1.5 0 0 1-1.5 1.5H11l-4 3.5V16H5.5A1.5 1.5 0 0 1 4 14.5z',
  friend: 'M12 12a3.5 3.5 0 1 0 0-7 3.5 3.5 0 0 0 0 7zM5 20c.5-3.5 3.5-5 7-5s6.5 1.5 7 5',
  timeline: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM12 8a4 4 0 1 0 0 8 4 4 0 0 0 0-8z',
  link: 'M10 14l4-4M8 11l-2 2a3.5 3.5 0 0 0 5 5l2-2M16 13l2-2a3.5 3.5 0 0 0-5-5l-2 2',
  phone: 'M7 4h3l1.5 4-2 1.5a11 11 0 0 0 5 5l1.5-2 4 1.5v3a2 2 0 0 1-2 2A15 15 0 0 1 5 6a2 2 0 0 1 2-2z',
} as const;

/**
 * Taken from the keys of the shapes, so a new shape is a new name at once, and a name without a
 * shape doesn't compile.
 */
export type IconName = keyof typeof lines;

/**
 * Hidden from screen readers, so a button that shows nothing else needs a label of its own.
 */
export function Icon({ name }: { name: IconName }) {
  return (
    <svg class="icon" viewBox="0 0 24 24" aria-hidden="true">
      <path d={lines[name]} />
    </svg>
  );
}

/** The signs at the right of the status bar: reception, network and battery. */
export function Signs({ isOnline }: { isOnline: boolean }) {
  // Every bar ends at 13, since what is taken from y is added to the height: the first runs from 9
  // over 4, the last from 1.2 over 11.8. Without a network the bars fade and a cross replaces the
  // fan, while the battery stays the same.
  return (
    <svg class="signs" viewBox="0 0 66 14" role="img" aria-label={isOnline ? '已联网' : '无网络'}>
      {[0, 1, 2, 3].map((bar) => (
        <rect
          key={bar}
          x={bar * 4.6}
          y={9 - bar * 2.6}
          width="3"
          height={4 + bar * 2.6}
          rx=".8"
          opacity={isOnline ? 1 : 0.3}
        />
      ))}
      {isOnline ? (
        <path d="M29.5 12.6l2.1-2.6a3.2 3.2 0 0 0-4.2 0zM25.6 7.8a6 6 0 0 1 7.8 0l1.2-1.5a7.9 7.9 0 0 0-10.2 0zM22.8 4.4a10.3 10.3 0 0 1 13.4 0l1.2-1.5a12.2 12.2 0 0 0-15.8 0z" />
      ) : (
        <path d="M26 4l7 7M33 4l-7 7" stroke="currentColor" stroke-width="1.6" stroke-linecap="round" />
      )}
      <rect x="42.5" y="1.5" width="20" height="11" rx="3" fill="none" stroke="currentColor" opacity=".4" />
      <rect x="44" y="3" width="14" height="8" rx="1.8" />
      <path d="M64 5v4a2 2 0 0 0 0-4z" opacity=".5" />
    </svg>
  );
}

/**
 * The check against IconName refuses an unknown icon, while the literal keys survive to form
 * AppName. Several apps share a shape, so the shape alone doesn't tell them apart.
 */
const apps = {
  mall: 'bag',
  sms: 'chat',
  weixin: 'chat',
  wxpay: 'payment',
  alipay: 'payment',
  apple: 'friend',
  qq: 'friend',
  sinaweibo: 'activity',
} as const satisfies Record<string, IconName>;

export type AppName = keyof typeof apps;

/**
 * The app's name goes into the class as well, which lets a stylesheet distinguish two apps with
 * the same icon, such as sms and weixin.
 */
export function AppIcon({ name }: { name: AppName }) {
  return (
    <i class={`app-icon ${name}`}>
      <Icon name={apps[name]} />
    </i>
  );
}
