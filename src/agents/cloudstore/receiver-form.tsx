/*
 * Holds the form for a customer's address, which the sheets for a buyer and the registration page
 * both use. The fields write into `typed`, `written` derives the tidied values from it, and the
 * checks and the request read those. Callers run `missingPart` and `phoneFault` before
 * `add_user_address`, which checks nothing itself.
 */
import { computed, signal } from '@preact/signals';
import { noAnswer } from 'shell';
import { addressBook } from '../../account/address-book';
import { Choice, Field } from '../../ui/forms/form-rows';
import { isMobileNumber, phoneNumber } from '../../ui/forms/phone-number';
import { RegionPicker } from '../../ui/forms/region-picker';
import { isWhole, nowhere, type Region, regionText } from '../../ui/forms/regions';
import { TextField } from '../../ui/forms/text-field';
import { keepUnsent } from '../../ui/forms/unsent';
import { remembered } from '../../ui/remembered';
import { type Receiver, receiverOf } from './shipment';

/** A customer's address, as it is typed. A reload leaves it there. */
const typed = {
  consignee_name: remembered('consignee_name', ''),
  phone: remembered('phone', ''),
  region: remembered<Region>('region', nowhere),
  detailed_address: remembered('detailed_address', ''),
};

keepUnsent(typed, { of: 'receiver' });

/**
 * `typed` is shared by all who show the form, so without this the next customer would be offered
 * the address of the last one.
 */
export function clearForm(): void {
  for (const text of [typed.consignee_name, typed.phone, typed.detailed_address]) text.value = '';
  typed.region.value = nowhere;
}

/**
 * Names and details of mere blanks become empty here, so they count as missing in the check and
 * are never sent.
 */
const written = computed(() => ({
  ...typed.region.value,
  consignee_name: typed.consignee_name.value.trim(),
  phone: phoneNumber(typed.phone.value),
  detailed_address: typed.detailed_address.value.trim(),
}));

/** The first thing that is missing; `detail` asks for the last of them. */
export function missingPart(detail = '请输入详细地址'): string | undefined {
  // The order follows the fields from top to bottom. A phone number need only be there; whether it
  // is a mobile number is for `phoneFault` to say.
  const { consignee_name, phone, detailed_address } = written.value;
  if (!consignee_name) return '请输入收货人姓名';
  if (!phone) return '请输入收货人手机号';
  if (!isWhole(typed.region.value)) return '请选择省市区';
  return detailed_address ? undefined : detail;
}

export const phoneFault = () =>
  isMobileNumber(written.value.phone) ? undefined : '请输入正确的收货人手机号';

/** Adds the address for a customer. His first one becomes his default. */
export async function add_user_address(userId: number, isFirst: boolean): Promise<Receiver> {
  // Copied before the request, so typing in the meantime does not alter the receiver that is
  // returned. The default is marked by 1, any other address by 2.
  const address = { ...written.value, postalcode: '', isdefault: isFirst ? 1 : 2 };
  const id = await addressBook({ userId }).add(address);
  // Without an id the address cannot be named in an order, so an empty reply counts as no answer
  // at all.
  if (!id) throw noAnswer();
  return receiverOf({ ...address, id: Number(id) });
}

/**
 * Joins two parts that are drawn in different places: the row in `ReceiverFields` sets it, and
 * `ReceiverRegion` opens by it. A page that shows the fields has to show both.
 */
const isPicking = signal(false);

export const ReceiverFields = ({ region, detail }: { region: string; detail: string }) => (
  <>
    <Field label="收货人姓名" text={typed.consignee_name} placeholder="请输入收货人姓名" />
    <Field label="收货人手机号" text={typed.phone} placeholder="请输入收货人手机号" inputMode="tel" />
    <Choice
      label="收货地址"
      placeholder={region}
      text={regionText(typed.region.value)}
      choose={() => {
        isPicking.value = true;
      }}
    />
    <div class="row">
      <TextField label="详细地址" text={typed.detailed_address} placeholder={detail} />
    </div>
  </>
);

/** Stands at the top level of the screen. */
export const ReceiverRegion = () => <RegionPicker isOpen={isPicking} region={typed.region} />;
