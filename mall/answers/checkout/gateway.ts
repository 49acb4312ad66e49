import { randomBytes } from 'node:crypto';
import { inYuan } from '../../../src/shell/values/money';
import { leastAmount } from '../../../src/ui/payment/way-rules';
import { type Answers, type Question, refuse } from '../../answer';
import { agentsEdition } from '../../data/orders';
import { book, checkAmount, sumIn, unpaidOrders, way } from '../../data/payments';
import { type Mall, partOf } from '../../mall';

/**
 * WeChat's and Alipay's side of a payment. In the app the phone plays it, and tells the mall by `notify/…`; a browser
 * is led to the cashier's page here, which can confirm, dismiss or refuse the payment as well.
 */
export const answers: Answers = {
  'app/tenpay/prepay'({ mall, params, member }) {
    return prepaid(prepare(mall, params, way.weChatApp, params.total_fee, member().id));
  },

  /** WeChat comes back from here in any case, and doesn't say what has become of the payment. */
  'wxpay/unifiedorder'({ mall, params, member, site }) {
    // Only there is the shopper signed in. The cashier's page stands on the shop's.
    const back = site + resultPage;
    const { id } = prepare(mall, params, way.weChat, params.total_fee, member().id, () => back);
    return cashierOf(mall, id);
  },

  'alipay/pay_zfb_app'({ mall, params, member }) {
    return alipayOrder(prepare(mall, params, way.alipay, params.total_amount, member().id));
  },

  /** Alipay comes back only from a payment that was made. */
  'alipay/pay_dopost'({ mall, params, member }) {
    const back = returnAddress(params.return_url);
    const { total_amount = '' } = params;
    const { id } = prepare(mall, params, way.alipay, total_amount, member().id, (result) =>
      result === 'success' ? `${back}?${new URLSearchParams({ total_amount, trade_no: id })}` : undefined,
    );
    const action = cashierOf(mall, id).replace(/\?.*/, '');
    return html(
      `<form name="punchout_form" method="post" action="${action}"><input type="hidden" name="id" value="${id}">
<input type="submit" value="立即支付" style="display:none"></form><script>document.forms[0].submit();</script>`,
    );
  },

  'xfpay/PreCreate'({ mall, params, member }) {
    const back = returnAddress(params.return_url);
    const paid = gatewayReturn(back, params.total_amount);
    const { id } = prepare(mall, params, way.alipay, params.total_amount, member().id, paid);
    return { code: '10000', data: { qr_code: cashierOf(mall, id) } };
  },

  /** WeChat sends the shopper on to these pages with a code. No session comes along: whoever has the money may pay. */
  'wxpay/payment': (question) =>
    weChatPage(question, (result) => (result === 'success' ? resultPage : unpaidPage(question.params))),
  'xfpay/TradeByCrossDomain': (question) =>
    weChatPage(question, gatewayReturn(resultPage, yuan(question.params.total))),

  'agentpay/agentPayment'({ mall, params }) {
    const store = [...mall.merchants.values()].find(
      ({ store }) => store?.id === Number(params.agentId),
    )?.store;
    const amount = Number(params.money);
    if (!params.code) return notice('请在微信中打开');
    if (!store || !(amount > 0)) return notice(store ? '付款金额不正确' : '收款店铺不存在');
    const subject = `付款给${store.agentName}`;
    return cashier(open(mall, { numbers: '', way: way.weChat, amount, subject, back: () => undefined }));
  },

  'gateway/cashier': ({ mall, params }) => cashier(transactions(mall).get(params.id ?? '')),

  'gateway/settle'({ mall, params }) {
    const transaction = transactions(mall).get(params.id ?? '');
    if (!transaction) return notice('付款单不存在');
    if (params.result === 'success') {
      try {
        settle(mall, transaction);
      } catch (reason) {
        // Orders of goods have a list of their own.
        const orders = transaction.deliver && transaction.back('fail');
        return notice(`${(reason as Error).message}您的钱没有被扣除。`, orders);
      }
    }
    const next = transaction.back(params.result ?? '');
    if (!next) return notice(params.result === 'success' ? '付款成功' : '付款未完成');
    return { next };
  },

  /** What the phone's own payment sheets show, and what they tell the mall once the member has paid. */
  'notify/order'({ mall, params }) {
    const { amount, subject } = transactions(mall).get(params.prepayid ?? '') ?? refuse('付款单不存在');
    return { total_amount: inYuan(amount), subject };
  },
  'notify/wxpay': ({ mall, params }) => settleSigned(mall, params.sign),
  'notify/alipay': ({ mall, params }) => settleSigned(mall, params.sign),
};

/** A payment that the mall has asked WeChat or Alipay for. */
interface Transaction {
  id: string;
  /** Proves to the mall that word of the payment comes from where it was made. */
  sign: string;
  /** The orders, joined by ","; none for a sum that somebody has typed. */
  numbers: string;
  way: number;
  amount: number;
  subject: string;
  /** Where the browser goes on to, if anywhere. */
  back: (result: string) => string | undefined;
  isPaid: boolean;
  /** What the mall does for the money where it is for no order of goods. */
  deliver?: () => void;
}

const transactions = partOf(() => new Map<string, Transaction>());

export function open(mall: Mall, own: Omit<Transaction, 'id' | 'sign' | 'isPaid'>): Transaction {
  const [id, sign] = [randomBytes(16).toString('hex'), randomBytes(16).toString('hex')];
  const transaction = { id, sign, isPaid: false, ...own };
  transactions(mall).set(id, transaction);
  return transaction;
}

/** The payment as the phone's own WeChat takes it. */
export const prepaid = ({ id, sign }: Transaction) => ({
  code: '0',
  info: 'ok',
  appid: 'wx20270108app',
  noncestr: randomBytes(8).toString('hex'),
  package: 'Sign=WXPay',
  partnerid: '1900000109',
  prepayid: id,
  timestamp: Math.floor(Date.now() / 1000),
  sign,
});

/** The same for Alipay: a text of signed parameters. */
export const alipayOrder = ({ numbers, amount, subject, sign }: Transaction): Response =>
  new Response(
    String(new URLSearchParams({ out_trade_no: numbers, total_amount: inYuan(amount), subject, sign })),
  );

/** With `buyer`, only his own orders can be paid. */
function prepare(
  mall: Mall,
  { out_trade_no = '', body = '', subject = body }: Question['params'],
  code: number,
  shown: string | undefined,
  buyer?: number,
  back: Transaction['back'] = () => undefined,
): Transaction {
  const orders = unpaidOrders(mall, out_trade_no, buyer ? mall.members.get(buyer) : undefined);
  const amount = Math.max(sumIn(mall, orders, code), leastAmount('微信'));
  checkAmount(shown, amount);
  return open(mall, { numbers: out_trade_no, way: code, amount, subject, back });
}

/** The orders may have been paid in another way meanwhile. Then no money is taken. */
function settle(mall: Mall, transaction: Transaction): void {
  if (transaction.isPaid) refuse('该订单已被支付！');
  if (transaction.numbers) book(mall, unpaidOrders(mall, transaction.numbers), transaction.way);
  transaction.deliver?.();
  transaction.isPaid = true;
}

function settleSigned(mall: Mall, sign?: string): void {
  const transaction = [...transactions(mall).values()].find((one) => one.sign === sign);
  settle(mall, transaction ?? refuse('付款单不存在'));
}

const resultPage = '/dist/paymentSuccess.html';

type Edition = { pay_source_mall?: string };
const isForAgents = ({ pay_source_mall }: Edition) => Number(pay_source_mall) === agentsEdition;
const unpaidPage = (edition: Edition) => `/dist/${isForAgents(edition) ? 'agentOrder' : 'order'}.html?key=1`;

const yuan = (fen?: string) => inYuan(Number(fen) / 100);

function weChatPage({ mall, params }: Question, back: Transaction['back']): Response {
  if (!params.code) return notice('请在微信中打开');
  try {
    return cashier(prepare(mall, params, way.weChat, yuan(params.total), undefined, back));
  } catch (reason) {
    return notice((reason as Error).message);
  }
}

/** The gateway tells the result page how the payment has ended. */
const gatewayReturn =
  (page: string, total_fee = ''): Transaction['back'] =>
  (tradeStatus) =>
    `${page}?${new URLSearchParams({ tradeStatus, attach: '', data: JSON.stringify({ total_fee }) })}`;

/** Nobody but the mall's own sites gets a shopper back. A script can name a host as well. */
export function returnAddress(address = ''): string {
  const { protocol, hostname, href } = URL.canParse(address) ? new URL(address) : refuse('返回地址无效');
  return /^https?:$/.test(protocol) && /(^|\.)localhost$/.test(hostname) ? href : refuse('返回地址无效');
}

function cashierOf({ files }: Mall, id: string): string {
  return `http://shop.localhost:${new URL(files).port}/brevashop/gateway/cashier.shtml?id=${id}`;
}

export function cashier(transaction?: Transaction): Response {
  if (!transaction) return notice('付款单不存在');
  const { id, way: code, amount, subject, back } = transaction;
  const answer = (result: string, label: string) =>
    `<button name="result" value="${result}">${label}</button>`;
  return screen(
    code === way.alipay ? '支付宝' : '微信支付',
    `<p>${escaped(subject)}</p><h1>¥${inYuan(amount)}</h1>
<form method="post" action="/brevashop/gateway/settle.shtml"><input type="hidden" name="id" value="${id}">
${answer('success', '确认支付')}
${back('cancel') ? answer('cancel', '取消') : '<button type="button" onclick="history.back()">取消</button>'}
${answer('fail', '支付失败')}</form><script>${settling}</script>`,
  );
}

/** The page gives its place to the one that follows: whoever goes back doesn't come to a payment that is over. */
const settling = `document.forms[0].onsubmit = async (event) => {
  event.preventDefault();
  const { target, submitter } = event;
  const fields = new URLSearchParams({ id: target.id.value, result: submitter.value });
  const answer = await fetch(target.action, { method: 'POST', body: fields });
  if (answer.headers.get('Content-Type').includes('json')) location.replace((await answer.json()).data.next);
  else document.body.innerHTML = new DOMParser().parseFromString(await answer.text(), 'text/html').body.innerHTML;
}`;

export const notice = (text: string, orders = '/dist/order.html?key=1') =>
  screen('付款', `<h1>${escaped(text)}</h1><a href="${escaped(orders)}">查看订单</a>`);

const screen = (title: string, body: string) =>
  html(`<!doctype html><html lang="zh-CN"><meta charset="utf-8"><title>${title}</title>
<meta name="viewport" content="width=device-width"><style>
body { margin: 0; padding: 72px 28px; font: 16px/1.5 sans-serif; text-align: center; color: #1f1d1b }
h1 { margin: 8px 0 48px; font-size: 30px }
p { margin: 0; color: #6f6a65 }
form { display: grid; gap: 12px }
button { height: 48px; border: 0; border-radius: 24px; background: #f1efec; font: inherit }
button[value="success"] { background: #1f1d1b; color: #fff }
</style><body>${body}</body></html>`);

const html = (text: string) =>
  new Response(text, {
    headers: { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' },
  });

const escaped = (text: string) => text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
