/*
 * Shows one case of after-sale service: its state, its steps, what the merchant says and the facts
 * of the refund. `startCase` puts the page up and asks for the record, and `Case` draws from the
 * answer once it is there. The state and the type of the case decide which sections and buttons
 * appear. From there the member goes on to enter the parcel he returns or to follow one, and the
 * number of the case comes from the address throughout.
 */
import './case.css';
import {
  $_GET,
  askRecord,
  get_datetime,
  goTo,
  inYuan,
  ready,
  set_header,
  show,
  stored,
  whenShown,
} from 'shell';
import { LineIcon } from '../../ui/pictures/line-icon';
import { Thumbnail } from '../../ui/pictures/thumbnail';
import { Awaited, needed } from '../../ui/waiting/needed';
import type { ReturnedGoods, ServiceRecord } from '../records';
import { toLogistics } from '../shared';
import { caseText } from '../states';
import { StateHead, type StatePicture } from './state-head';

/** In this view of the page the number is the one of a case. */
const { order_number: service_number = '' } = $_GET;

/**
 * One record serves the whole page: `startCase` asks for it and `Case` reads its answer.
 */
const record = needed(() => askRecord<ServiceRecord>('phone/order/find_order_service', { service_number }));
const { ask: getReturnDetails } = record;

/** Shows how a case of after-sale service stands, in place of an order. */
export function startCase(): void {
  // The page is shown before the request goes out, so `Case` starts with `Awaited` in place of the
  // content.
  ready(() => {
    set_header('order_detail', '退款详情');
    show(<Case />);
    getReturnDetails();
  });
  // Asks again through the same function, as the member may have entered a parcel number on
  // another page meanwhile.
  whenShown(getReturnDetails);
}

const pictures: Record<number, StatePicture> = {
  0: 'cancelOrder',
  1: 'returnOrder',
  2: 'receivingOrder',
  3: 'returnOrder',
};

/**
 * Hands the goods to the next page through `stored`, so they have to be written before `goTo`. The
 * number of the case travels in the address instead.
 */
function toRefundLogistic(of: ServiceRecord): void {
  const { product_name, product_cover_image, product_attribute, product_number } = of;
  const { logistics_number, logistics_name } = of;
  const goods: ReturnedGoods = { product_name, product_cover_image, product_attribute, product_number };
  // Without a number or a name the key is left out altogether, rather than stored as an empty
  // value.
  if (logistics_number) goods.logistics_number = logistics_number;
  if (logistics_name) goods.logistics_name = logistics_name;
  stored.set('refundLogisticInfo', goods);
  goTo(`refundLogistic?service_num=${service_number}`);
}

function Case() {
  const found = record.answer.value;
  if (!found) return <Awaited of={record} name="售后单" />;
  // The codes go through `Number` before they are compared or looked up, so a code that comes as
  // text works as well.
  const state = Number(found.order_back_state);
  // The two texts can be equal. Then the head shows the headline alone and the status becomes the
  // title of the merchant's section; otherwise it stands below the headline and that section has
  // no title.
  const [headline, status] = [caseText('headline', found), caseText('status', found)];
  return (
    <>
      <StateHead
        text={headline}
        more={status === headline ? '' : status}
        picture={pictures[state] ?? 'completedOrder'}
      />
      {state > 0 && <Steps of={found} />}
      <Merchant of={found} title={status === headline ? status : ''} />
      <Facts of={found} />
    </>
  );
}

/** The way of a case, and by its state how far it has come. */
const ways: Record<number, [steps: string[], reached: number[]]> = {
  1: [
    ['提交申请', '寄回商品', '商家确认', '退货完成'],
    [0, 0, 1, 2, 4],
  ],
  2: [
    ['提交申请', '商家确认', '处理完成'],
    [0, 0, 1, 1, 3],
  ],
  3: [
    ['提交申请', '寄回商品', '商家确认', '处理完成'],
    [0, 0, 1, 2, 4],
  ],
};

/**
 * `reached` turns the state into the count of steps done, and the step at that place is the
 * current one. Type 1 in state 3 gives 2: the first two are done and 商家确认 is current. State 4
 * gives 4, so all are done and none is current.
 */
function Steps({ of }: { of: ServiceRecord }) {
  // An unknown type leaves `steps` empty, and nothing is drawn. An unknown state of a known type
  // counts as no step done.
  const [steps = [], reached = []] = ways[Number(of.order_back_type)] ?? [];
  const now = reached[Number(of.order_back_state)] ?? 0;
  if (!steps.length) return null;
  return (
    <ol class="case steps">
      {steps.map((step, place) => (
        <li key={step} class={place < now ? 'done' : ''} aria-current={place === now ? 'step' : undefined}>
          {step}
        </li>
      ))}
    </ol>
  );
}

/** What the merchant says, and what the member has to do. */
function Merchant({ of, title }: { of: ServiceRecord; title: string }) {
  const state = Number(of.order_back_state);
  const kind = Number(of.order_back_type);
  // Type 2 has no step for sending goods back, so it gets neither the return address nor the
  // parcel, whatever its state.
  const isGoodsBack = state >= 2 && kind !== 2;
  return (
    <section class="case">
      {title && <h3>{title}</h3>}
      {isGoodsBack && <ReturnAddress of={of} />}
      {state <= 1 && <p>商家退款说明：{of.admin_reason}</p>}
      {state >= 1 && (
        <ul class="rules">
          <li>未与商家协商协商一致，请勿使用到付或平邮，以免商家拒签货物</li>
          <li>请填写真实的退货物流信息，逾期未填写，退货申请将关闭</li>
        </ul>
      )}
      {isGoodsBack && <ReturnedParcel of={of} isDone={state === 4} />}
      {kind === 3 && of.logistics_number_touser && (
        <div class="own-parcel">
          <ParcelLink
            title="商家发货物流"
            name={of.logistics_name_touser}
            number={of.logistics_number_touser}
            picture={of.product_cover_image}
          />
        </div>
      )}
    </section>
  );
}

/**
 * The second part is a small circle. Its arc ends .01 beside its start, because SVG draws no arc
 * between two equal points.
 */
const pin = 'M12 21c5-6 7-9 7-12a7 7 0 0 0-14 0c0 3 2 6 7 12zM12 6.5a2.5 2.5 0 1 0 .01 0';

/**
 * `join` turns a part that is null or undefined into an empty string, so such a word never shows
 * in the address.
 */
const ReturnAddress = ({ of }: { of: ServiceRecord }) => (
  <address>
    <LineIcon path={pin} />
    <p>
      <b>收货人: {of.merchant_contacts}</b> {of.merchant_phone}
      <small>
        {[
          of.merchant_province_name,
          of.merchant_city_name,
          of.merchant_region_name,
          of.merchant_address,
        ].join(' ')}
      </small>
    </p>
  </address>
);

/**
 * Without a parcel number there is one button to enter it. With one the parcel is shown, and it
 * can be changed until `isDone`. Both buttons lead to the same form, which gets the present number
 * and name if there are any.
 */
function ReturnedParcel({ of, isDone }: { of: ServiceRecord; isDone: boolean }) {
  const change = () => toRefundLogistic(of);
  if (!of.logistics_number)
    return (
      <button type="button" class="button wide go" onClick={change}>
        我已寄出，点击填写物流单号
      </button>
    );
  return (
    <div class="own-parcel">
      <ParcelLink
        title="您的退货信息"
        name={of.logistics_name}
        number={of.logistics_number}
        picture={of.product_cover_image}
      />
      {!isDone && (
        <button type="button" class="button soft grey" onClick={change}>
          修改退货物流
        </button>
      )}
    </div>
  );
}

/**
 * Serves both directions, the member's parcel to the merchant and the merchant's to the member. It
 * passes on number, name and picture, but no `logisticsCode`.
 */
const ParcelLink = (of: { title: string; name: string; number: string; picture: string }) => (
  <button
    type="button"
    class="go"
    onClick={() => toLogistics({ logisticsNum: of.number, logisticsName: of.name, productImg: of.picture })}
  >
    <span>
      {of.title}
      <small>
        {of.name} ： {of.number}
      </small>
    </span>
  </button>
);

/**
 * The number of the case is the one from the address; everything else is read from the record.
 */
const Facts = ({ of }: { of: ServiceRecord }) => (
  <section class="case facts">
    <h3>退款信息</h3>
    <div class="goods">
      <Thumbnail src={of.product_cover_image} size={60} />
      <p>
        <span class="two-lines">{of.product_name}</span>
        <small>{of.product_attribute}</small>
      </p>
    </div>
    <dl>
      <dt>退款原因:</dt>
      <dd>{of.user_reason}</dd>
      <dt>退款金额:</dt>
      <dd class="money">￥{inYuan(of.back_money)}</dd>
      <dt>退还红包:</dt>
      <dd>{of.back_integral}</dd>
      <dt>申请件数:</dt>
      <dd>{of.product_number}</dd>
      <dt>申请时间:</dt>
      <dd>{get_datetime(of.create_time, '/').date6}</dd>
      <dt>退款编号:</dt>
      <dd>{service_number}</dd>
    </dl>
  </section>
);
