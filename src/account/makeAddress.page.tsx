import '../ui/forms/switch.css';
import { signal } from '@preact/signals';
import { $_GET, askRecord, back, Refusal, ready, say, set_header, show, stored, toast } from 'shell';
import { Form } from '../ui/forms/form';
import { Choice, Field, Row } from '../ui/forms/form-rows';
import { HereButton, lookForPlace } from '../ui/forms/here-button';
import { isMobileNumber, phoneNumber } from '../ui/forms/phone-number';
import { RegionPicker } from '../ui/forms/region-picker';
import { isWhole, nowhere, type Region, regionText } from '../ui/forms/regions';
import { keepUnsent } from '../ui/forms/unsent';
import { oneAtATime } from '../ui/one-at-a-time';
import { Awaited, needed } from '../ui/waiting/needed';
import { addressBook } from './address-book';
import { type AddressRecord, readAddress } from './addresses';

const id = Number($_GET.id ?? -2);
const isNew = id === -2;

const region = signal<Region>(nowhere);
const detailed_address = signal('');
const consignee_name = signal('');
const phone = signal('');
const isDefault = signal(false);
let postalcode = '';

const addresses = addressBook();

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
  lookForPlace();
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
  const saved = isNew ? await addresses.add(written) : await addresses.change(id, written);
  if ($_GET.flag && saved) {
    stored.set('editAddressId', String(saved));
    // Who goes back on his own may pass the list before it has handed the address on.
    stored.set('chooseGoodAddressId', String(saved));
  }
  await say('保存成功');
  back();
});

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
          <Row label="详细地址" class="long">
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
            <HereButton region={region} />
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
              class="switch"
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
