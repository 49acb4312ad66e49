import { get_datetime } from 'shell';

/** The day of an instant on the phone's clock, as the records of what was seen today keep it: 2020.10.19. */
export const dayKey = (instant?: number) => get_datetime(instant, '.').date1;

export const isToday = (record: string) => localStorage.getItem(record) === dayKey();

export const markToday = (record: string) => localStorage.setItem(record, dayKey());
