import { signal } from '@preact/signals';
import {
  $_GET,
  askList,
  back,
  goTo,
  Nothing,
  ready,
  send,
  set_header,
  show,
  stored,
  toast,
  whenShown,
} from 'shell';
import { withRuntime } from '../platform/runtime';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
import { confirm } from '../ui/over/dialog';
import { remembered } from '../ui/remembered';
import { Awaited, needed } from '../ui/waiting/needed';
import { type Address, type AddressRecord, addressLine, readAddress } from './addresses';

/** Checkout lets the member choose an address here; otherwise he looks after them. */
const isChoosing = $_GET.flag === '1';

const list = needed(findAddresses);

async function findAddresses(): Promise<Address[]> {
  const records = await askList<AddressRecord>('phone/user/find_user_address', { unixtime: Date.now() });
  const addresses = records.map(readAddress);
  for (const { id, isdefault } of addresses) if (isdefault === 1) stored.set('goodAddressId', String(id));
  return addresses;
}

/** The address that the order goes to, once one has been chosen. */
const chosenId = signal(stored.text('chooseGoodAddressId'));
/** He has gone on to the editor from here. What it saves is then chosen for the order. */
const isEditing = remembered('isEditing', false);

ready(() => {
  set_header('shoppingAddress', '地址管理', true, '', isChoosing ? isback : back);
  show(<Addresses />);
  getShoppingAddress();
});
whenShown(getShoppingAddress);

/** Shows the addresses as they are now, and takes up what checkout and the editor have left to do. */
async function getShoppingAddress(): Promise<void> {
  const wanted = isChoosing && stored.take('tempAddressID');
  if (wanted) return openEditor(wanted);

  await list.ask();
  const saved = isEditing.value && stored.take('editAddressId');
  if (!saved) return;
  isEditing.value = false;
  chooseAddress(saved);
}

function openEditor(id: string | number): void {
  // What was saved and never taken up is over.
  stored.remove('editAddressId');
  isEditing.value = isChoosing;
  goTo(`makeAddress?id=${id}${isChoosing ? '&flag=1' : ''}`);
}

function chooseAddress(id: string | number): void {
  chosenId.value = String(id);
  stored.set('chooseGoodAddressId', chosenId.value);
  isback();
}

/** Goes back to checkout, which stays alive in the app and might keep an address that has changed or gone. */
function isback(): void {
  withRuntime(async ({ views }) => (await views.find('ensurePurchase'))?.run('getUserAddress'));
  back();
}

const setDefaultAddress = oneAtATime(async ({ id, isdefault }: Address) => {
  if (isdefault === 1) return;
  await outcome(send('phone/user/update_user_address', { id, isdefault: 1 }), {
    find: async () => (await findAnew(id))?.isdefault === 1,
  });
  stored.set('goodAddressId', String(id));
  change((addresses) => addresses.map((one) => ({ ...one, isdefault: one.id === id ? 1 : 2 })));
});

const deleteAddress = oneAtATime(async ({ id }: Address) => {
  if (!(await confirm('确定要删除该地址吗？'))) return;
  await outcome(send('phone/user/delete_user_address', { id }), { find: async () => !(await findAnew(id)) });
  if (stored.text('goodAddressId') === String(id)) stored.remove('goodAddressId');
  if (stored.text('chooseGoodAddressId') === String(id)) {
    stored.remove('chooseGoodAddressId');
    chosenId.value = gone;
  }
  toast('删除成功', 1000);
  change((addresses) => addresses.filter((one) => one.id !== id));
});

/** Shows the addresses as the mall has them now, of which this is one. */
async function findAnew(id: Address['id']): Promise<Address | undefined> {
  const addresses = await findAddresses();
  list.answer.value = addresses;
  return addresses.find((one) => one.id === id);
}

/** The order's address has been deleted: no other one takes its place by itself. */
const gone = '-1';

function change(how: (addresses: Address[]) => Address[]): void {
  list.answer.value = how(list.answer.value ?? []);
}

const isChosen = ({ id, isdefault }: Address) =>
  chosenId.value ? chosenId.value === String(id) : isdefault === 1;

function Addresses() {
  const addresses = list.answer.value;
  if (!addresses) return <Awaited of={list} name="收货地址" />;
  return (
    <div class="addresses">
      <List addresses={addresses} />
      <div class="foot-bar">
        <button type="button" class="button wide" onClick={() => openEditor(-2)}>
          ＋ 新增地址
        </button>
      </div>
    </div>
  );
}

function List({ addresses }: { addresses: Address[] }) {
  if (!addresses.length)
    return (
      <Nothing picture="round-pushpin" advice="添加后下单更方便" lead={null}>
        还没有收货地址
      </Nothing>
    );
  return (
    <ul>
      {addresses.map((address) => (
        <li key={address.id}>
          {isChoosing ? (
            <button type="button" class="receiver" onClick={() => chooseAddress(address.id)}>
              <Receiver address={address} />
              {isChosen(address) ? (
                <i class="check" role="img" aria-label="已选择" />
              ) : (
                <span class="button soft use">使用</span>
              )}
            </button>
          ) : (
            <div class="receiver">
              <Receiver address={address} />
            </div>
          )}
          <Tools address={address} />
        </li>
      ))}
    </ul>
  );
}

const Receiver = ({ address }: { address: Address }) => (
  <p>
    <b>{address.consignee_name}</b> <span>{address.phone}</span>
    <br />
    {addressLine(address)}
  </p>
);

const Tools = ({ address }: { address: Address }) => (
  <div class="tools">
    <label>
      <input
        type="radio"
        name="default"
        checked={address.isdefault === 1}
        onClick={(event) => {
          // It shows what the mall says, not what was tapped.
          event.preventDefault();
          setDefaultAddress(address);
        }}
      />
      默认地址
    </label>
    <button type="button" onClick={() => openEditor(address.id)}>
      编辑
    </button>
    <button type="button" disabled={deleteAddress.isBusy.value} onClick={() => deleteAddress(address)}>
      删除
    </button>
  </div>
);
