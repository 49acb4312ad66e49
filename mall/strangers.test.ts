/*
 * Checks, through requests to a running mall, what one member can see of another or do to him: in
 * his address book, by a link, or by joining with his phone number. All the tests share one mall,
 * started before the first and closed after the last, so what a test changes stays for those after
 * it, and they mostly use different accounts. Where no answer shows the outcome, they read or set
 * the mall's own member records.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { payouts } from './answers/wallet/payout';
import type { Address } from './data/members';
import { type Running, startMall } from './server';
import { type Ask, codeAfter, setPassword, signedIn, visit } from './visit';

let mall: Running;
before(async () => {
  mall = await startMall();
});
after(() => mall.close());

/**
 * Gives the mall's live record, so assigning to it changes what later requests find. An unknown id
 * fails the test at once.
 */
const member = (id: number) => mall.mall.members.get(id) ?? assert.fail();

const home = {
  consignee_name: '王大寒',
  phone: '13600010008',
  province: '浙江省',
  city: '杭州市',
  region: '西湖区',
  province_code: '330000',
  city_code: '330100',
  region_code: '330106',
  detailed_address: '天目山路 8 号',
  isdefault: 1,
};

test('a seller knows where his own customers live, and nobody else', async () => {
  const seller = await signedIn(mall);
  const stranger = await signedIn(mall, '13600010008');
  const customer = await signedIn(mall, '13710010001');
  const addressesOf = async (ask: Ask, userId: number) =>
    (await ask<Address[]>('phone/user/find_user_address', { userId })).data.map(
      ({ detailed_address }) => detailed_address,
    );
  // Both save the same address, so the two lists below can differ only by who the customer is to
  // the seller.
  await stranger('phone/user/add_user_address', home);
  await customer('phone/user/add_user_address', home);
  assert.deepEqual(await addressesOf(seller, 8), []);
  assert.deepEqual(await addressesOf(seller, 9), [home.detailed_address]);

  // The seller writes into another member's book and asks for the default. Sending it twice gives
  // one entry with the same id, and it gets 2 instead of 1, so the owner's own default stays as it
  // was.
  const written = { ...home, detailed_address: '我家', userId: 8 };
  const { data: first } = await seller<Address>('phone/user/add_user_address', written);
  const { data: again } = await seller<Address>('phone/user/add_user_address', written);
  assert.deepEqual([again.id, first.isdefault], [first.id, 2]);
  assert.deepEqual(await addressesOf(seller, 8), ['我家']);
  assert.deepEqual(
    member(8).addresses.map(({ isdefault }) => isdefault),
    [1, 2],
  );
  // What its owner makes of it is his own.
  await stranger('phone/user/update_user_address', { ...home, id: first.id, detailed_address: '新家' });
  assert.deepEqual(await addressesOf(seller, 8), []);

  // Nor does an order tell that is sent to an address by its number.
  const items = { order_merchant: [{ product_id: 10204, product_number: 1 }] };
  // The address at index 0 is the one that the owner saved himself. The seller knows its id here
  // only because the test reads it from the record, and the order is refused as if no address had
  // been chosen.
  const order = await seller('phone/order/add_order', {
    order_product: JSON.stringify([{ ...items, user_address_id: member(8).addresses[0]?.id }]),
    total_amount: 39.9,
    total_integral: 3,
    yuncangUserAccount: '13600010008',
  });
  assert.equal(order.errMsg, '请选择收货地址');
});

test("nobody fills a stranger's address book, nor says where his parcels go", async () => {
  const owner = await signedIn(mall, '13600010007');
  const [seller, adviser] = [await signedIn(mall), await signedIn(mall, '13600010005')];
  // Set directly in the record, this makes the adviser the member's referee, which is what sets
  // his writing apart from the seller's below.
  member(7).user_referee = '13600010005';
  const write = async (ask: Ask, number: number, userId?: number) => {
    // Without a userId the field is left out altogether, and the address goes into the asker's own
    // book. The number makes each address different, since one that is repeated would only return
    // the entry already there.
    const address = { ...home, detailed_address: `${number} 号`, ...(userId && { userId }) };
    return ask<Address | null>('phone/user/add_user_address', address);
  };
  for (let number = 1; number <= 20; number += 1)
    assert.equal((await write(seller, number, 7)).data?.isdefault, 2);
  // The limit counts by writer, not by book. After the seller's 20 the adviser can still add one,
  // and the owner still has 20 of his own, so the book takes 41 entries from this test.
  assert.match((await write(seller, 21, 7)).errMsg, /最多保存20个/);
  assert.equal((await write(adviser, 30, 7)).data?.isdefault, 1);
  for (let number = 41; number <= 60; number += 1)
    assert.equal((await write(owner, number)).data?.isdefault, 1);
  assert.match((await write(owner, 61)).errMsg, /最多保存20个/);
});

test('no link that somebody sends leads out of the mall, or to a script', async () => {
  const own = await signedIn(mall);
  const page = `${mall.url}/dist/goodDetails.html?id=5`;
  // The success address is a good one, so the first refusal can only come from the other link.
  const answers = async (link: string) => [
    (await visit(mall)('wxpay/goodsBalancePayment', { code: 'a', successUrl: page, failUrl: link })).errMsg,
    (await own('phone/user/add_user_tg_image', { two_type: 1, return_url: link })).errMsg,
    (await own('qiniu/qr_code_share', { url: link })).errMsg,
  ];
  // The first keeps the mall's host but changes the scheme, the second only begins with the mall's
  // host, and the third has no host at all. A check of the host alone, or of how the link begins,
  // would let one of them through.
  for (const site of ['javascript://shop.localhost', 'http://shop.localhost.example', 'data:text/html,'])
    assert.deepEqual(
      await answers(page.replace('http://shop.localhost', site)),
      ['返回地址无效', '链接无效', '链接无效'],
      site,
    );
});

/** Somebody joins with a number of which nobody knows whether it is his, and ties himself to the account. */
async function join(user_phone: string) {
  const joined = { user_phone, user_password: 'burglar', user_name: '小雪', user_referee: '13857126021' };
  const { data } = await visit(mall)<{ id: number }>('common/add_user', joined);
  const ask = await signedIn(mall, user_phone, 'burglar');
  await ask('phone/user/replace_weChat_bind', { new_unionid: `of ${user_phone}` });
  const account = { user_id: data.id, pay_type: 3, pay_account: 'a', fullname: 'b', idcard: 'c' };
  // This has to succeed, or the later checks that the payout account is gone would prove nothing.
  assert.equal((await ask('phone/payment/add_payment', account)).status, '0');
  await ask('phone/user/add_user_address', home);
  return { id: data.id, ask };
}

/** His WeChat, whether he gets his money somewhere, and whether an order of his begins with an address. */
const tiesOf = (id: number) => [
  member(id).unionid,
  payouts(mall.mall).accounts.has(id),
  member(id).addresses.some(({ isdefault }) => isdefault === 1),
];

test("whoever has joined with a stranger's number is out once its owner binds it in WeChat", async () => {
  /** The owner comes by WeChat, with money, and gives his number. */
  const bind = async (user_account: string) => {
    const unionid = `owner of ${user_account}`;
    const { data } = await visit(mall)<{ id: number; user_account: string; token: string }>(
      'find_wechat_user_new',
      { unionid },
    );
    // Gives the WeChat account money of its own, so that the sums after the binding show whether
    // both balances were joined.
    Object.assign(member(data.id), { user_balance: 200, goods_balance: 50 });
    const ask = visit(mall, { useraccount: data.user_account, token: data.token });
    const sms_code = await codeAfter(mall, () =>
      ask('admin/sms/send_sms', { dest_mobiles: user_account, model_id: 6 }),
    );
    // The form names another referee than the one given on joining, to show below which of them
    // stays.
    const form = { user_id: data.id, unionid, user_account, new_user_referee: '13600010005', sms_code };
    return ask<{ id: number; isPasswordEnded?: boolean } | null>('bind_wechat_user', form);
  };
  const signIn = async (user_account: string, user_password: string) =>
    (await visit(mall)('user_login', { user_account, user_password })).status;

  const { id, ask: burglar } = await join('13911110003');
  // With the 200 that the owner brings, this must come to 230 after the binding.
  member(id).user_balance = 30;
  const { data } = await bind('13911110003');
  // The binding answers with the id of the account that was joined earlier, so the WeChat account
  // goes into that one and not the other way round.
  assert.deepEqual([data?.id, data?.isPasswordEnded], [id, true]);
  assert.deepEqual(tiesOf(id), ['owner of 13911110003', false, false]);
  // The session opened before the binding is over too, not just the password.
  assert.equal((await burglar('phone/password/find_user_byid')).status, '-999');
  assert.equal(await signIn('13911110003', 'burglar'), '1');
  // With the password ended, an empty one mustn't open the account either.
  assert.equal(await signIn('13911110003', ''), '1');
  // The account may have been his own.
  const { user_balance, goods_balance, addresses, user_referee } = member(id);
  assert.deepEqual([user_balance, goods_balance], [230, 50]);
  // The address is still in the book but no longer the default, so orders don't begin with it. The
  // referee is the one from joining.
  assert.deepEqual([addresses.length, user_referee], [1, '13857126021']);
  // His number is proved now: the password that he sets next ends nothing.
  await setPassword(mall, '13911110003', 'winter');
  assert.deepEqual(tiesOf(id), ['owner of 13911110003', false, false]);

  const proved = await join('13911110004');
  // Setting a password takes a code sent to the number, which proves it before the binding. That
  // is why the binding then ends neither the password nor the session opened with it.
  await setPassword(mall, '13911110004', 'winter');
  const own = await signedIn(mall, '13911110004', 'winter');
  assert.equal((await bind('13911110004')).data?.isPasswordEnded, false);
  assert.equal((await own('phone/password/find_user_byid')).status, '0');
  assert.equal(await signIn('13911110004', 'winter'), '0');
  // Another WeChat can't take his place.
  member(proved.id).unionid = 'his own';
  assert.equal((await bind('13911110004')).errMsg, '该手机号已绑定其他微信');
});

test("whoever has joined with a stranger's number is out once its owner sets a password", async () => {
  const { id, ask: burglar } = await join('13911110001');
  await setPassword(mall, '13911110001', 'winter');
  assert.deepEqual(tiesOf(id), ['', false, false]);
  assert.equal((await burglar('phone/password/find_user_byid')).status, '-999');
  // The WeChat that was tied on joining has been let go: coming back with it leads to a different
  // account.
  const back = await visit(mall)<{ id: number }>('find_wechat_user_new', { unionid: 'of 13911110001' });
  assert.notEqual(back.data.id, id);

  // A member who has proven the number himself keeps what is his, however often he forgets his password.
  const own = await join('13911110002');
  // Here the code for the payment password is the first proof of the number, and it comes from the
  // member's own session. The password set afterwards is then no first proof, so all three ties
  // remain.
  const code = await codeAfter(mall, () =>
    own.ask('admin/sms/send_sms', { dest_mobiles: '13911110002', model_id: 7 }),
  );
  const changed = await own.ask('phone/password/update_password', { user_paypassword: '012345', code });
  assert.equal(changed.status, '0');
  await setPassword(mall, '13911110002', 'winter');
  assert.deepEqual(tiesOf(own.id), ['of 13911110002', true, true]);
});
