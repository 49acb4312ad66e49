import { batch, effect, signal } from '@preact/signals';
import { type Fields, goTo, operator, passing, say, stored, toast, unlessSilent } from 'shell';
import { regionTable } from '../../ui/forms/region-table';
import { namesOf } from '../../ui/forms/regions';
import { keepUnsent } from '../../ui/forms/unsent';
import { type Uploads, uploads } from '../../ui/forms/uploads';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce } from '../../ui/outcome';
import { inform } from '../../ui/over/dialog';
import { columnsOf, idsIn, promisesOf } from './choices';
import { findApplication } from './find';
import {
  type Answers,
  addressStep,
  check_input,
  idNumbers,
  pictureFields,
  type ShopForm,
  textFields,
} from './form';
import { type ShopAddress, shopPlace } from './place';
import type { ShopApplication } from './records';

/** A member's application for a shop while he fills it in: a new one, or the one that he has sent and changes. */
export type Application = ReturnType<typeof shopApplication>;

const fromRecord = (value: unknown) => String(value ?? '');

export function shopApplication(form: ShopForm) {
  const { form_data } = form;
  const values = Object.fromEntries(textFields(form).map(([name, first]) => [name, signal(first)]));
  const pictures = Object.fromEntries(
    pictureFields(form).map(({ name, multiple }) => [name, chosen(multiple)]),
  );
  const pageIndex = signal(0);
  const _paySourceMall = signal('0');
  const isAgreed = signal(false);
  const isSent = signal(false);
  const promises = promisesOf(form.promises);
  const place = shopPlace();
  /** The number of the application that he changes. */
  let id: ShopApplication['id'] | '' = '';
  /** Another page may choose another kind meanwhile. */
  const enterpriseType = form.merchantType === '2' ? stored.text('enterprise_type') : '';

  const textOf = (name: string) => values[name]?.value ?? '';

  /** Where the shop lies, by the names of its region. */
  async function shopAddress(): Promise<ShopAddress> {
    const region = namesOf(await regionTable(), {
      province_code: textOf('merchantProvinceCode'),
      city_code: textOf('merchantCityCode'),
      region_code: textOf('merchantRegionCode'),
    });
    return { ...region, text: region.province + region.city + region.region + textOf('merchantAddress') };
  }

  /** Takes over what he has sent before, and what he had typed before he had to sign in again. */
  async function begin(earlier: ShopApplication | null): Promise<void> {
    if (earlier) fill(earlier);
    const isSecret = ([name]: [string, unknown]) => idNumbers.includes(name);
    const all = Object.entries(values);
    await keepUnsent(
      { ...Object.fromEntries(all.filter((one) => !isSecret(one))), pageIndex, _paySourceMall },
      { secret: Object.fromEntries(all.filter(isSecret)), files: pictures, of: id },
    );
    // The phone may not have been able to keep his pictures.
    const open = missing().findIndex(Boolean);
    if (open >= 0) pageIndex.value = Math.min(pageIndex.value, open);
    // Their names stand in the form.
    if (textOf('merchantColumn')) columnsOf(_paySourceMall.value).ask();
    if (textOf('merchantAttributeId')) promises.ask();
    effect(() => keepPromises(promises.answer.value));
  }

  /** He may have applied for the other kind of shop, whose promises are others. The mall takes only those of this one. */
  function keepPromises(found: { id: number }[] | null): void {
    const { merchantAttributeId: chosen } = values;
    if (!chosen || !found) return;
    const ids = found.map(({ id }) => id);
    chosen.value = idsIn(chosen.peek())
      .filter((id) => ids.includes(id))
      .join();
  }

  function fill(earlier: ShopApplication): void {
    id = earlier.id;
    batch(() => {
      _paySourceMall.value = fromRecord(earlier.paySourceMall ?? 0);
      for (const [name, value] of Object.entries(values))
        if (name in earlier) value.value = fromRecord(earlier[name]);
      for (const [name, { take, limit }] of Object.entries(pictures))
        take(fromRecord(earlier[name]).split(',').filter(Boolean).slice(0, limit));
    });
    const { merchantProvinceName, merchantCityName, merchantRegionName, merchantAddress } = earlier;
    const address = [merchantProvinceName, merchantCityName, merchantRegionName, merchantAddress];
    const point = { lng: Number(earlier.anglex), lat: Number(earlier.angley) };
    if (point.lng) place.keep(address.map(fromRecord).join(''), point);
  }

  function answers(): Answers {
    const texts = Object.entries(values).map(([name, { value }]) => [name, value]);
    const files = Object.entries(pictures).map(([name, { list }]) => [name, list.value.length ? name : '']);
    return Object.fromEntries([...texts, ...files]);
  }

  /** For each step what is still to be answered in it. */
  const missing = () => form_data.map((step) => check_input(step, answers()));

  function nextstep(): void {
    const prompt = missing()[pageIndex.value];
    if (prompt) return toast(prompt, 1000);
    pageIndex.value += 1;
    if (pageIndex.value === addressStep(form) + 1) setGeocoder().catch(unlessSilent);
  }

  function prevstep(): void {
    pageIndex.value -= 1;
  }

  /** Tells the member at once when the map doesn't know his shop's address, while it is easy to correct. */
  async function setGeocoder(): Promise<void> {
    const address = await shopAddress();
    if (place.knows(address)) return;
    if (!(await place.find(address))) await inform('您选择地址没有解析到结果!');
  }

  const createshop = oneAtATime(async () => {
    const prompts = missing();
    const prompt = prompts.find(Boolean);
    if (prompt) {
      pageIndex.value = prompts.indexOf(prompt);
      return toast(prompt, 1000);
    }
    if (!isAgreed.value) return toast(`请先同意${operator.brand}平台合作协议，再提交!`, 1000);
    const request = await collected();
    const action = id ? 'update_agent_merchant' : 'apply_agent_merchant';
    await sendOnce(`phone/user/${action}`, request, { find: () => isThere(request) });
    isSent.value = true;
    // The mall has an application now, whatever the phone knew of it.
    stored.set('is_uog', '1');
    stored.set('uog_state', '0');
    passing.remove('phoneMerchant');
    await say(id ? '修改店铺成功!' : '创建店铺成功！');
    goTo('personal', 'replace');
  });

  async function collected(): Promise<Fields> {
    // He may go on typing while his pictures are on their way.
    const texts = Object.fromEntries(Object.entries(values).map(([name, { value }]) => [name, value]));
    const addresses = Object.entries(pictures).map(
      async ([name, { addresses }]) => [name, (await addresses()).join()] as const,
    );
    const [files, address] = await Promise.all([Promise.all(addresses), shopAddress()]);
    const point = await place.find(address);
    return {
      ...texts,
      ...Object.fromEntries(files),
      merchantProvinceName: address.province,
      merchantCityName: address.city,
      merchantRegionName: address.region,
      isWeixinRz: 0,
      agreement: 'true',
      merchantType: form.merchantType,
      enterpriseType: enterpriseType ?? '',
      paySourceMall: _paySourceMall.value,
      anglex: point?.lng ?? '',
      angley: point?.lat ?? '',
      ...(id && { id }),
    };
  }

  return {
    form,
    values,
    pictures,
    pageIndex,
    _paySourceMall,
    isAgreed,
    isSent,
    promises,
    isNew: () => !id,
    begin,
    answers,
    nextstep,
    prevstep,
    createshop,
  };
}

const chosen = (multiple?: true): Uploads =>
  uploads({
    limit: multiple ? 9 : 1,
    folder: 'openstore/',
    formats: 'image/jpeg,image/png',
    begins: multiple ? 'chosen' : 'submitted',
  });

/** Whether the mall has the application as it was sent. */
async function isThere(request: Fields): Promise<boolean> {
  const found = await findApplication();
  return Object.entries(request).every(
    ([name, value]) => !(name in found) || fromRecord(found[name]) === fromRecord(value),
  );
}
