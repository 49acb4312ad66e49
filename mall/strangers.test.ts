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
  await stranger('phone/user/add_user_address', home);
  await customer('phone/user/add_user_address', home);
  assert.deepEqual(await addressesOf(seller, 8), []);
  assert.deepEqual(await addressesOf(seller, 9), [home.detailed_address]);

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
  const order = await seller('phone/order/add_order', {
    order_product: JSON.stringify([{ ...items, user_address_id: member(8).addresses[0]?.id }]),
    total_amount: 39.9,
    total_integral: 3,
    yuncangUserAccount: '13600010008',
  });
  assert.equal(order.errMsg, '请选择收货地址');
});

test("whoever has joined with a stranger's number is out once its owner sets a password", async () => {
  const joined = { user_password: 'burglar', user_name: '小雪', user_referee: '13857126021' };
  const join = async (user_phone: string) => {
    const { data } = await visit(mall)<{ id: number }>('common/add_user', { ...joined, user_phone });
    const ask = await signedIn(mall, user_phone, 'burglar');
    await ask('phone/user/replace_weChat_bind', { new_unionid: `of ${user_phone}` });
    const account = { user_id: data.id, pay_type: 3, pay_account: 'a', fullname: 'b', idcard: 'c' };
    assert.equal((await ask('phone/payment/add_payment', account)).status, '0');
    return { id: data.id, ask };
  };
  const tiesOf = (id: number) => [member(id).unionid, payouts(mall.mall).accounts.has(id)];

  const { id, ask: burglar } = await join('13911110001');
  await setPassword(mall, '13911110001', 'winter');
  assert.deepEqual(tiesOf(id), ['', false]);
  assert.equal((await burglar('phone/password/find_user_byid')).status, '-999');
  const back = await visit(mall)<{ id: number }>('find_wechat_user_new', { unionid: 'of 13911110001' });
  assert.notEqual(back.data.id, id);

  // A member who has proven the number himself keeps what is his, however often he forgets his password.
  const own = await join('13911110002');
  const code = await codeAfter(mall, () =>
    own.ask('admin/sms/send_sms', { dest_mobiles: '13911110002', model_id: 7 }),
  );
  const changed = await own.ask('phone/password/update_password', { user_paypassword: '012345', code });
  assert.equal(changed.status, '0');
  await setPassword(mall, '13911110002', 'winter');
  assert.deepEqual(tiesOf(own.id), ['of 13911110002', true]);
});
