import { signal } from '@preact/signals';
import {
  $_GET,
  askList,
  askRecord,
  back,
  isUnanswered,
  mapService,
  Refusal,
  ready,
  send,
  set_header,
  show,
  stored,
  toast,
} from 'shell';
import { locate, PositionFailure } from '../platform/position';
import { Form } from '../ui/forms/form';
import { Choice, Field, Row } from '../ui/forms/form-rows';
import { isMobileNumber, phoneNumber } from '../ui/forms/phone-number';
import { RegionPicker } from '../ui/forms/region-picker';
import { regionTable } from '../ui/forms/region-table';
import { isWhole, nowhere, type Region, regionNamed, regionText } from '../ui/forms/regions';
import { keepUnsent } from '../ui/forms/unsent';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
import { Awaited, needed } from '../ui/waiting/needed';
import { type Address, type AddressRecord, addressFields, readAddress } from './addresses';

const id = Number($_GET.id ?? -2);
const isNew = id === -2;

const region = signal<Region>(nowhere);
const detailed_address = signal('');
const consignee_name = signal('');
const phone = signal('');
const isDefault = signal(false);
let postalcode = '';

const form = needed(async () => {
  if (!isNew) await readForm();
  keepUnsent({ region, detailed_address, consignee_name, phone, isDefault });
  return true;
});

async function readForm(): Promise<void> {
  const record = await askRecord<AddressRecord>('phone/user/find_user_address_detail', { id });
  // Another page has deleted it.
  if (!record.id) throw new Refusal('gone', '该收货地址已不存在');
  const address = readAddress(record);
  region.value = address;
  detailed_address.value = address.detailed_address;
  consignee_name.value = address.consignee_name;
  phone.value = address.phone;
  isDefault.value = address.isdefault === 1;
  postalcode = address.postalcode || '000000';
}

ready(() => {
  set_header('makeAddress', isNew ? '新增地址' : '编辑地址');
  show(<Editor />);
  form.ask();
  // Whoever needs it is told by the button that there is none.
  findPlace().catch(ignoreFailure);
});

/** Notes the district in which the phone is, for this form and for others. */
async function findPlace(): Promise<string> {
  const { province, city, district } = await locate(mapService);
  const text = [province, city, district].join(' ');
  stored.set('province', text);
  return text;
}

function ignoreFailure(reason: unknown): void {
  if (!(reason instanceof PositionFailure)) throw reason;
}

/** Fills in the region where the phone is. What the table does not know is left to the member. */
const fillInPlace = oneAtATime(async () => {
  try {
    const place = stored.text('province') ?? (await findPlace());
    const [province = '', city = '', district = ''] = place.split(' ');
    region.value = regionNamed(await regionTable(), province, city, district);
  } catch (reason) {
    ignoreFailure(reason);
    toast('没有找到您的位置，请选择地区', 1500);
  }
});

const save = oneAtATime(async () => {
  const texts = {
    detailed_address: detailed_address.value.trim().replace(/\s*\n\s*/g, ' '),
    consignee_name: consignee_name.value.trim(),
    phone: phoneNumber(phone.value),
  };
  if (!isWhole(region.value) || Object.values(texts).includes('')) return toast('信息未填写完整', 1500);
  if (!isMobileNumber(texts.phone)) return toast('不是正确的11位手机号', 1500);

  const written = { ...region.value, ...texts, postalcode, isdefault: isDefault.value ? 1 : 2 };
  const saved = isNew ? await add(written) : await change(id, written);
  if ($_GET.flag && saved) stored.set('editAddressId', String(saved));
  toast('保存成功', 1000);
  await new Promise((read) => setTimeout(read, 1000));
  back();
});

type Written = Omit<Address, 'id'>;

/** A new address that was sent without an answer. The mall may have it all the same. */
let unanswered: Written | undefined;

async function add(address: Written): Promise<number | undefined> {
  const known = unanswered && (await findSame(unanswered));
  if (known) return change(known.id, address);
  try {
    const sending = send<AddressRecord | null>('phone/user/add_user_address', addressFields(address));
    return (await outcome(sending, { find: () => findSame(address) }))?.id;
  } catch (reason) {
    if (isUnanswered(reason)) unanswered = address;
    throw reason;
  }
}

async function findSame(address: Written): Promise<Address | undefined> {
  const kept = await askList<AddressRecord>('phone/user/find_user_address', { unixtime: Date.now() });
  const names = ['region_code', 'detailed_address', 'consignee_name', 'phone'] as const;
  return kept.map(readAddress).find((one) => names.every((name) => one[name] === address[name]));
}

async function change(id: number, address: Written): Promise<number> {
  await send('phone/user/update_user_address', { id, ...addressFields(address) });
  return id;
}

const isPicking = signal(false);

function Editor() {
  if (!form.answer.value) return <Awaited of={form} name="收货地址" />;
  return (
    <>
      <Form class="address-form" submit={save}>
        <div class="form-rows">
          <Choice
            label="所在地区"
            placeholder="请选择地区"
            text={regionText(region.value)}
            choose={() => {
              isPicking.value = true;
            }}
          />
          <Row label="详细地址">
            <textarea
              rows={2}
              value={detailed_address}
              placeholder="请填写详细地址"
              aria-label="详细地址"
              autocomplete="street-address"
              onInput={({ currentTarget }) => {
                detailed_address.value = currentTarget.value;
              }}
            />
            <button
              type="button"
              class="here"
              aria-label="使用当前位置的地区"
              disabled={fillInPlace.isBusy.value}
              onClick={() => fillInPlace()}
            >
              {fillInPlace.isBusy.value ? <i class="spinner" /> : <Pin />}
            </button>
          </Row>
          <Field label="收货人" text={consignee_name} placeholder="请填写收货人姓名" autocomplete="name" />
          <Field
            label="手机号码"
            text={phone}
            placeholder="请填写收货人手机"
            inputMode="tel"
            autocomplete="tel-national"
          />
          <label class="row default-address">
            设为默认地址
            <input
              type="checkbox"
              checked={isDefault}
              onChange={({ currentTarget }) => {
                isDefault.value = currentTarget.checked;
              }}
            />
          </label>
        </div>
        <button type="submit" class="button save" disabled={save.isBusy.value}>
          ＋ 保存地址
        </button>
      </Form>
      <RegionPicker isOpen={isPicking} region={region} />
    </>
  );
}

const Pin = () => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <circle cx="12" cy="12" r="6.5" />
    <circle cx="12" cy="12" r="1.5" />
    <path d="M12 2v3.5M12 18.5V22M2 12h3.5M18.5 12H22" />
  </svg>
);
