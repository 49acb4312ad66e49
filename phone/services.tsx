/*
 * Plays the payment, login and share services of a phone, with a sheet on which the person at the
 * screen picks the outcome. Payments, logins and shares each wait on `ask`, whose promise settles
 * with the chosen answer or rejects with a `Failure`; leaving the sheet rejects as cancelled.
 * WeChat requests are turned down before a sheet opens when `hasWeChat` is false. A payment takes
 * one step more: after a paid answer the mall's server is told, and only then does the app hear
 * the result.
 */
import type { LoginService, PaymentChannel, ShareMessage, ShareService } from '../src/platform/runtime';
import { Failure, hasWeChat, system } from './device';
import { ask, Sheet } from './dialogs';
import './services.css';

/** The member as WeChat knows him. */
export const weChatMember = {
  openid: 'oZ5kTt6vQm1yHc0LxWn8PbRd2JeA',
  unionid: 'oU7xQ1b9KdYp3VnRs5TfMw8ZcEhG',
  nickname: '青禾',
  sex: '2',
  language: 'zh_CN',
  city: '杭州',
  province: '浙江',
  country: '中国',
  headimgurl: `${location.origin}/member.svg`,
  privilege: '',
};

/**
 * These instances are shared and thrown as they are by separate calls, so they must stay
 * unchanged. The code alone doesn't identify a failure: -5 comes with two different messages.
 */
const cancelled = new Failure(-2, '用户中途取消');
const failed = new Failure(-1, '未知错误');
const unauthorised = new Failure(-4, '授权失败');
const notInstalled = new Failure(-5, '未安装微信');

const channelNames = { wxpay: '微信支付', alipay: '支付宝' } satisfies Record<PaymentChannel['id'], string>;

export const paymentChannel = (owner: object, id: PaymentChannel['id']): PaymentChannel => ({
  id,
  pay: (order) => pay(owner, id, order),
});

/** The other ways in which a payment can fail. */
const failures = [new Failure(-3, '发送失败'), unauthorised, new Failure(-5, '微信不支持')];

/**
 * Resolves without a value when the payment went through; every other ending is a rejection. Both
 * checks come first, so a bad order never opens a sheet.
 */
export async function pay(owner: object, id: PaymentChannel['id'], order: unknown): Promise<void> {
  if (id === 'wxpay' && !hasWeChat.value) throw notInstalled;
  const fields = readOrder(id, order);
  if (!fields) throw new Failure(failed.code, '订单信息有误');
  // WeChat itself knows what a prepaid order costs.
  const { total_amount, subject = '商城订单' } = id === 'wxpay' ? await findOrder(fields) : fields;
  // Any failure chosen on the sheet rejects here, so the mall is told nothing. Both real answers
  // mean that the money was paid: `false` when the app may know it, `true` when it may not.
  const isLost = await ask<boolean>(
    owner,
    ({ answer, fail }) => (
      <Sheet app={id} name={channelNames[id]} leave={() => fail(cancelled)}>
        {total_amount && <strong class="amount">¥{total_amount}</strong>}
        <p class="purpose">{subject}</p>
        <button type="button" class="main-button" onClick={() => answer(false)}>
          确认支付
        </button>
        <button type="button" class="quiet-button" onClick={() => fail(failed)}>
          支付失败
        </button>
        <div class="other-endings">
          {failures.map((failure) => (
            <button type="button" key={failure.code} onClick={() => fail(failure)}>
              {failure.message}
            </button>
          ))}
          <button type="button" onClick={() => answer(true)}>
            已付款，但应用没有得知
          </button>
        </div>
      </Sheet>
    ),
    ({ fail }) => fail(cancelled),
  );
  // Must come before the throw below: a lost payment reaches the mall although the app gets code
  // -1. If the mall refuses, its own message reaches the app instead.
  await tellMall(id, fields);
  if (isLost) throw failed;
}

/**
 * The fields of an order as the mall has made it: for WeChat a record that names a prepaid order, for Alipay a text
 * of signed parameters. Anything else, such as a refusal that was passed on unread, is no order.
 */
function readOrder(id: PaymentChannel['id'], order: unknown): Record<string, string> | undefined {
  if (id === 'wxpay') {
    // Spreading null or undefined gives an empty record, so a missing order ends as no order and
    // not as a TypeError.
    const fields = { ...(order as Record<string, string>) };
    return fields.prepayid || fields.package ? fields : undefined;
  }
  // Decodes the text: `subject=A%26B&sign=x` becomes `{ subject: 'A&B', sign: 'x' }`. Of a
  // repeated name the last value stays.
  const fields = Object.fromEntries(new URLSearchParams(typeof order === 'string' ? order : ''));
  return fields.sign ? fields : undefined;
}

/**
 * A reply without JSON or without `data` gives an empty record, so the sheet shows no amount and
 * the default subject. A failed request rejects, and the sheet never opens.
 */
async function findOrder({ prepayid = '' }: Record<string, string>): Promise<Record<string, string>> {
  const answer = await fetch(`/brevashop/notify/order.shtml?${new URLSearchParams({ prepayid })}`);
  const reply = await answer.json().catch(() => undefined);
  return reply?.data ?? {};
}

/**
 * A payment service tells the mall's server of each payment, for the phone's word alone proves nothing. What the mall
 * doesn't take, because it is paid already, isn't charged.
 */
async function tellMall(id: PaymentChannel['id'], fields: Record<string, string>): Promise<void> {
  const body = new URLSearchParams(fields);
  const answer = await fetch(`/brevashop/notify/${id}.shtml`, { method: 'POST', body });
  const reply = await answer.json().catch(() => undefined);
  // Only a JSON reply can refuse. The status is compared as text, so a number 0 would count as a
  // refusal too.
  if (reply && reply.status !== '0') throw new Failure(failed.code, reply.errMsg);
}

export function loginServices(owner: object): LoginService[] {
  const services = [loginService(owner, 'weixin', '微信', weChatMember)];
  if (system.value === 'ios') {
    const member = { openid: '001482.7d1f0c5e9ab3', email: 'qinghe@privaterelay.example', fullName: '青禾' };
    services.push(loginService(owner, 'apple', 'Apple', member));
  }
  return services;
}

function loginService(
  owner: object,
  id: LoginService['id'],
  name: string,
  member: Record<string, string>,
): LoginService {
  // Kept for each service object: another call of `loginServices` starts unauthorised again.
  let isAuthorised = false;
  return {
    id,
    async login() {
      if (id === 'weixin' && !hasWeChat.value) throw notInstalled;
      // A refusal returns false and withdraws an earlier consent. Leaving the sheet throws before
      // the assignment, so the earlier state stays.
      isAuthorised = await askMember(owner, id, name, member.nickname ?? member.fullName);
      return isAuthorised;
    },
    async userInfo() {
      if (!isAuthorised) throw unauthorised;
      // A copy, since the WeChat member is one shared object.
      return { ...member };
    },
  };
}

/** Lets the member say whether the mall may know him. */
export function askMember(
  owner: object,
  id: LoginService['id'],
  name: string,
  member = '',
): Promise<boolean> {
  return ask<boolean>(
    owner,
    ({ answer, fail }) => (
      <Sheet app={id} name={`${name}登录`} leave={() => fail(cancelled)}>
        <p class="purpose">商城申请获得你的昵称、头像和地区</p>
        <div class="member">
          <img src="/member.svg" alt="" />
          <b>{member}</b>
        </div>
        <button type="button" class="main-button" onClick={() => answer(true)}>
          同意
        </button>
        <button type="button" class="quiet-button" onClick={() => answer(false)}>
          拒绝
        </button>
      </Sheet>
    ),
    ({ fail }) => fail(cancelled),
  );
}

const shareNames = { weixin: '微信', qq: 'QQ', sinaweibo: '微博' } satisfies Record<
  ShareService['id'],
  string
>;

export const shareServices = (owner: object): ShareService[] =>
  (Object.keys(shareNames) as ShareService['id'][]).map((id) => ({
    id,
    async authorise() {
      if (id === 'weixin' && !hasWeChat.value) throw notInstalled;
    },
    send: (message) => share(owner, id, message),
  }));

async function share(owner: object, id: ShareService['id'], message: ShareMessage): Promise<void> {
  if (id === 'weixin' && !hasWeChat.value) throw notInstalled;
  // The target is tested before the service: `friend` on QQ gives 发送给朋友, anything else on WeChat
  // gives 分享到朋友圈, and on QQ or Weibo 发布.
  const place = message.to === 'friend' ? '发送给朋友' : id === 'weixin' ? '分享到朋友圈' : '发布';
  await ask<void>(
    owner,
    ({ answer, fail }) => (
      <Sheet app={id} name={shareNames[id]} leave={() => fail(cancelled)}>
        <LinkCard
          title={message.title}
          text={message.content}
          picture={message.picture}
          href={message.href}
        />
        <button type="button" class="main-button" onClick={() => answer()}>
          {place}
        </button>
      </Sheet>
    ),
    ({ fail }) => fail(cancelled),
  );
}

export function LinkCard(props: { title: string; text: string; picture: string; href: string }) {
  return (
    <div class="link-card">
      <b>{props.title}</b>
      {props.text && <span>{props.text}</span>}
      {props.picture && <img src={props.picture} alt="" />}
      <small>{props.href}</small>
    </div>
  );
}
