/*
 * Offers the platform and the merchants in one list, and gives undefined if the merchants can't be
 * loaded or nothing is chosen.
 */
import { toast } from 'shell';
import { chooseOne } from '../ui/forms/choose-one';
import { merchants } from './figures';
import { platform } from './market';
import type { Option } from './records';

/** Lets the member choose an option: the platform's, or a merchant's. Merchants may share a name. */
export async function chooseOption({ merchantId }: Option): Promise<Option | undefined> {
  if (!merchants.answer.value) await merchants.ask();
  if (!merchants.answer.value) return void toast('商家还没有加载出来，请稍后再试', 1000);
  const others = merchants.answer.value.map((one) => ({ ...one, merchantId: one.id }));
  const all: Option[] = [platform, ...others];
  const names = all.map(({ merchantName }) => merchantName);
  const present = all.findIndex((one) => one.merchantId === merchantId);
  // `names` and `all` run in the same order, so the place finds the option. Place 0 is the
  // platform, hence the comparison with undefined.
  const place = await chooseOne('选择商家', names, present);
  return place === undefined ? undefined : all[place];
}
