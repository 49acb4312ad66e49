/*
 * Takes down the parcel with which a member returns goods: the courier's name and the waybill
 * number, for the case named in the address. `name` and `number` are signals that the fields and
 * the suggestions write to, and `code` follows from `name` alone, so it cannot be typed.
 * Submitting checks all three, sends them and leads to the list of cases.
 */
import { computed, signal } from '@preact/signals';
import { $_GET, askRecord, goTo, ready, say, send, set_header, show, stored, toast } from 'shell';
import { Form } from '../ui/forms/form';
import { TextField } from '../ui/forms/text-field';
import { keepUnsent } from '../ui/forms/unsent';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
import { remembered } from '../ui/remembered';
import { courierCode, couriersLike } from './after-sale/couriers';
import { ConcernedGoods, NoGoods } from './after-sale/goods';
import type { ReturnedGoods, ServiceRecord } from './records';

const { service_num: service_number = '' } = $_GET;

/** The case, as its own page has handed it over. Whoever loads the page again finds the same one. */
const goods = remembered<ReturnedGoods | null>('goods', stored.record('refundLogisticInfo')).value;

/**
 * A parcel that was entered before fills both fields, so that it can be corrected; otherwise they
 * start empty.
 */
const name = signal(goods?.logistics_name ?? '');
const number = signal(goods?.logistics_number ?? '');
const code = computed(() => courierCode(name.value));

ready(() => {
  keepUnsent({ name, number });
  set_header('refundLogistic', '请填写退货物流');
  show(goods ? <Parcel /> : <NoGoods lead={toCases} />);
});

/**
 * The form is replaced in the history, so the way back from the cases does not lead to it again.
 */
const toCases = () => goTo('order?key=5', 'replace');

const submit = oneAtATime(async () => {
  if (!name.value) return toast('请填写物流公司', 1000);
  // The name is checked through its code: one that `courierCode` finds no code for is turned down,
  // even though the field is filled.
  if (!code.value) return toast('请填写正确的物流公司名称', 1000);
  if (!number.value.trim()) return toast('请填写物流单号', 1000);
  // Trimmed once and used for both the request and the comparison in `isKnown`: " SF1 " is sent as
  // "SF1" and must be found as "SF1".
  const logistics_number = number.value.trim();
  const parcel = { service_number, logistics_name: name.value, logistics_number, logistics_code: code.value };
  // Reads the case back and tells whether it already holds this very parcel. Both number and name
  // must match, since an earlier parcel may be on record when the member corrects one.
  const isKnown = async () => {
    const found = await askRecord<ServiceRecord>('phone/order/find_order_service', { service_number });
    return found.logistics_number === logistics_number && found.logistics_name === parcel.logistics_name;
  };
  // A rejection ends the submission here, without the message of success, and the member stays at
  // the form.
  await outcome(send('phone/order/update_order_service', parcel), { find: isKnown });
  await say('您的退货信息填写成功!');
  toCases();
});

const Parcel = () => (
  <Form class="after-sale-form" submit={submit}>
    {goods && <ConcernedGoods of={goods} />}
    <section class="rows">
      <label class="row">
        <span>物流公司:</span>
        <TextField text={name} label="物流公司" placeholder="请输入物流公司" autocomplete="off" />
      </label>
      <Suggestions />
      <label class="row">
        <span>物流单号:</span>
        <TextField text={number} label="物流单号" placeholder="请输入物流单号" autocomplete="off" />
      </label>
      <p class="row">
        <span>物流编码:</span>
        <output class={code.value ? '' : 'unset'}>{code.value || '选好物流公司后自动填写'}</output>
      </p>
    </section>
    <button type="submit" class="button send" disabled={submit.isBusy}>
      提交
    </button>
  </Form>
);

/** Nobody knows by heart how the mall writes a courier's name. */
function Suggestions() {
  // The list follows the field with each change of `name`; when nothing matches, no empty list is
  // drawn.
  const names = couriersLike(name.value);
  if (!names.length) return null;
  return (
    <ul class="couriers" aria-label="物流公司">
      {names.map((courier) => (
        <li key={courier}>
          <button
            type="button"
            onClick={() => {
              // Setting the name is enough: the text field shows it and `code` is worked out anew.
              name.value = courier;
            }}
          >
            {courier}
          </button>
        </li>
      ))}
    </ul>
  );
}
