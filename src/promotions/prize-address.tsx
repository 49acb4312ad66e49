/*
 * Keeps the member's single prize address in module signals, which the card shows and edits and
 * which outlive any one showing of it. `getShoppingAddress` asks `form`, which looks the address
 * up, fills the signals and puts the rest of the record into `kept`. Until `form` has answered the
 * fields stay locked, so nothing typed can be overwritten by the lookup. `saveAddress` then checks
 * the signals and writes them back together with `kept`, whose id decides between changing and
 * adding. Signing out empties all of it.
 */
import './prize-address.css';
import { signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { isOldSession, phoneUser, toast, toLogin, whenShown } from 'shell';
import { addressBook } from '../account/address-book';
import type { Address } from '../account/addresses';
import { enterField } from '../ui/forms/enter-field';
import { Form } from '../ui/forms/form';
import { HereButton } from '../ui/forms/here-button';
import { isMobileNumber, phoneNumber } from '../ui/forms/phone-number';
import { RegionPicker } from '../ui/forms/region-picker';
import { isWhole, nowhere, type Region, regionText } from '../ui/forms/regions';
import { TextField } from '../ui/forms/text-field';
import { keepUnsent } from '../ui/forms/unsent';
import { oneAtATime } from '../ui/one-at-a-time';
import { LineIcon } from '../ui/pictures/line-icon';
import { Missing, needed } from '../ui/waiting/needed';

const addresses = addressBook({ type: 2 });

const region = signal<Region>(nowhere);
const detailedAddress = signal('');
const receivePerson = signal('');
const receivePhone = signal('');

/** What the form doesn't show, with the number of the address once the member has one. */
let kept: { id?: number; isdefault: number; postalcode: string };

/**
 * Anything but 1 in `isdefault` becomes 2, and an address without a postal code gets '000000'.
 * Called without an address it leaves out the id, and a save with no id looks for an address once
 * more before it adds one.
 */
function keep(address?: Address): void {
  kept = address
    ? {
        id: address.id,
        isdefault: address.isdefault === 1 ? 1 : 2,
        postalcode: address.postalcode || '000000',
      }
    : { isdefault: 2, postalcode: '' };
}

/**
 * `keep()` drops the id too. Otherwise the next member to sign in on this page could save over the
 * address of the one before.
 */
function clear(): void {
  region.value = nowhere;
  for (const text of [detailedAddress, receivePerson, receivePhone]) text.value = '';
  keep();
}

/** Nothing is saved before the mall has said whether the member has a prize address: he has one at most. */
const form = needed(async () => {
  // Empties the fields before the lookup, so a member without an address gets a blank form, and
  // `kept` is set by the time the answer unlocks the save button.
  clear();
  const [address] = await addresses.find();
  if (address) {
    region.value = address;
    detailedAddress.value = address.detailed_address;
    receivePerson.value = address.consignee_name;
    receivePhone.value = address.phone;
    keep(address);
  }
  // Stands after the signals are filled, so what it receives is the saved address or the blank
  // form, not what was there before the lookup.
  keepUnsent({ region, detailedAddress, receivePerson, receivePhone });
  return true;
});

/** Fetches the member's prize address. A guest has none. */
export async function getShoppingAddress(): Promise<void> {
  // Once answered, the form is not fetched again when the page is shown anew, which would wipe out
  // what the member has typed.
  if (!phoneUser.value || form.answer.value) return;
  await form.ask().catch((reason) => {
    // An expired session counts as being signed out and ends quietly here. Other failures go on to
    // the caller.
    if (!isOldSession(reason)) throw reason;
  });
}

whenShown(() => {
  if (phoneUser.value) return getShoppingAddress();
  // Nobody else may read where he lives once he has signed out.
  form.answer.value = null;
  // The answer is withdrawn along with the fields, so `getShoppingAddress` will fetch again for
  // whoever signs in next.
  clear();
});

const saveAddress = oneAtATime(async () => {
  const texts = {
    detailed_address: detailedAddress.value.trim(),
    consignee_name: receivePerson.value.trim(),
    phone: phoneNumber(receivePhone.value),
  };
  // Emptiness is tested before the form of the number, so a blank phone field is reported as
  // incomplete, not as a wrong number. Texts of nothing but spaces are blank after the trim.
  if (!isWhole(region.value) || Object.values(texts).includes('')) return toast('信息未填写完整 !', 1000);
  if (!isMobileNumber(texts.phone)) return toast('请填写正确的手机号 !', 1000);

  // He may have saved one on another page, or here without an answer.
  if (!kept.id) keep((await addresses.find())[0]);
  const { id, ...rest } = kept;
  // The order matters: after a lookup `region` holds the whole saved address, old texts included,
  // and the later spreads put the edited texts and the kept values over them.
  const written = { ...region.value, ...texts, ...rest };
  const saved = id ? await addresses.change(id, written) : await addresses.add(written);
  // With the id kept, saving again changes this address instead of adding a second one.
  kept = { ...rest, id: saved };
  // `id` is still the one from before the save, so a first save says 保存成功 and later ones 修改成功.
  toast(id ? '修改成功' : '保存成功', 1000);
});

const isPicking = signal(false);

const icons = {
  region:
    'M12 21s-7-6.5-7-11.5a7 7 0 0 1 14 0C19 14.5 12 21 12 21zM9.5 9.5a2.5 2.5 0 1 0 5 0a2.5 2.5 0 1 0-5 0',
  street: 'M4 11l8-7 8 7M6 9.5V20h12V9.5M10 20v-6h4v6',
  person: 'M8 8a4 4 0 1 0 8 0a4 4 0 1 0-8 0M4 20c0-4 3.5-6 8-6s8 2 8 6',
  phone: 'M9 3h6a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2H9a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2zM11 18h2',
};

/** Where the member's prizes are sent: an address of its own, apart from those of his orders. */
export function PrizeAddress() {
  const isGuest = !phoneUser.value;
  return (
    <section class="card prize-address">
      <h2>收奖地址</h2>
      {form.isMissing.value && !isGuest ? <Missing of={form} /> : <Fields isGuest={isGuest} />}
    </section>
  );
}

const Line = ({ icon, children }: { icon: keyof typeof icons; children: ComponentChildren }) => (
  <div class="row" onClickCapture={enterField}>
    <LineIcon path={icons[icon]} />
    {children}
  </div>
);

/**
 * A guest sees the same fields, disabled by the fieldset, with a button outside it that leads to
 * signing in. A button inside would be disabled with the rest.
 */
function Fields({ isGuest }: { isGuest: boolean }) {
  const text = regionText(region.value);
  return (
    <>
      <Form class="fields" submit={saveAddress}>
        <fieldset disabled={isGuest || !form.answer.value}>
          <Line icon="region">
            <button
              type="button"
              class="choice"
              aria-label={`所在地区 ${text || '请选择地区'}`}
              onClick={() => {
                isPicking.value = true;
              }}
            >
              {text || <span class="placeholder">请选择地区</span>}
            </button>
          </Line>
          <Line icon="street">
            <TextField
              text={detailedAddress}
              label="详细地址"
              placeholder="请填写详细地址"
              autocomplete="street-address"
            />
            <HereButton region={region} />
          </Line>
          <Line icon="person">
            <TextField
              text={receivePerson}
              label="收件人姓名"
              placeholder="请填写收件人姓名"
              autocomplete="name"
            />
          </Line>
          <Line icon="phone">
            <TextField
              text={receivePhone}
              label="收件人手机"
              placeholder="请填写收件人手机"
              inputMode="tel"
              autocomplete="tel-national"
            />
          </Line>
          <button type="submit" class="button soft save-prize" aria-busy={saveAddress.isBusy.value}>
            {saveAddress.isBusy.value ? '提交信息中' : '保存'}
          </button>
        </fieldset>
        {isGuest && (
          <button type="button" class="sign-in-first" aria-label="登录后填写收奖地址" onClick={toLogin} />
        )}
      </Form>
      <RegionPicker isOpen={isPicking} region={region} />
    </>
  );
}
