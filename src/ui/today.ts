import { get_datetime, stored } from 'shell';

/** The day of an instant on the phone's clock, as the records of what was seen today keep it: 2020.10.19. */
export const dayKey = (instant?: number) => get_datetime(instant, '.').date1;

/** What is shown once a day. */
type Daily = 'advTime' | 'signInTime' | 'loadbox_date';

export const isToday = (record: Daily) => stored.text(record) === dayKey();

export const markToday = (record: Daily) => stored.set(record, dayKey());
