import { signal } from '@preact/signals';
import { Refusal, unlessSilent } from './refusal';
import { ask } from './requests';
import { phoneUser } from './session';
import { paySourceMall } from './settings';
import { readRecord, writeRecord } from './storage';
import type { Counts } from './unread-badges';

export const noRead_data = signal<Counts[]>([]);

/** Brings the numbers of unread messages up to date. They are fetched again once a page has removed the stored ones. */
export async function getNoRead(): Promise<void> {
  if (!phoneUser.value) return;
  const stored = readRecord<Counts[]>('noReadData');
  if (stored) {
    noRead_data.value = stored;
    return;
  }
  const question = { addressee: phoneUser.value.user_id, pay_source_mall: paySourceMall };
  try {
    noRead_data.value = await ask<Counts[]>('phone/dynamic/find_unread_dynamic', question);
    writeRecord('noReadData', noRead_data.value);
  } catch (reason) {
    if (!(reason instanceof Refusal && reason.status === '-998')) unlessSilent(reason);
  }
}
