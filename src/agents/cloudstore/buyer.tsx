import { signal } from '@preact/signals';
import { askRecord, goTo, phoneUser, stored, toast } from 'shell';
import { addressBook } from '../../account/address-book';
import { type Address, addressLine } from '../../account/addresses';
import { Form } from '../../ui/forms/form';
import { phoneNumber } from '../../ui/forms/phone-number';
import { keepUnsent } from '../../ui/forms/unsent';
import { oneAtATime } from '../../ui/one-at-a-time';
import { Sheet } from '../../ui/over/sheet';
import { remembered } from '../../ui/remembered';
import type { Payee } from '../../ui/transfer/payee';
import {
  add_user_address,
  clearForm,
  missingPart,
  phoneFault,
  ReceiverFields,
  ReceiverRegion,
} from './receiver-form';
import { type ChosenGoods, handedOn, type Receiver, receiverOf, set_orderInfo } from './shipment';
import { isOthers } from './stock';

/** What leaves the store. */
let goods: ChosenGoods | undefined;

/** What was chosen has gone on to the next page. */
const isHandedOn = remembered('isHandedOn', false);

/** Whether it has been ordered there since. */
export const isOrdered = () => isHandedOn.value && !handedOn();

/** Who gets the goods, and whether they go into his store in place of his house. */
const account = signal('');
keepUnsent({ account }, { of: 'buyer' });
const goesToStore = signal(false);
const isAskingBuyer = signal(false);

/** His addresses, once he is known. */
const buyer = signal<{ id: number; userAccount: string; addresses: Address[] } | null>(null);
const chosenAddress = signal<number | null>(null);
const isAskingAddress = signal(false);
const isWriting = signal(false);

/** Asks who gets these goods, and where. Out of another member's store one buys for oneself. */
export function askForBuyer(chosen: ChosenGoods): void {
  goods = chosen;
  isHandedOn.value = false;
  if (isOthers()) account.value = phoneUser.value?.user_account ?? '';
  isAskingBuyer.value = true;
}

/** The buyer and his address are known: the goods can be paid. */
function handOn(receiver: Receiver, userAccount: string): void {
  if (!goods) return;
  isAskingAddress.value = false;
  isAskingBuyer.value = false;
  isHandedOn.value = true;
  set_orderInfo({ ...goods, userAccount, receiver }, { toStore: goesToStore.value });
  // The next goods are for somebody else.
  account.value = '';
  clearForm();
}

/** A customer who has no account yet gets one on the next page. */
function createNewUser(): void {
  if (!goods) return;
  stored.set('doi', goods);
  isHandedOn.value = true;
  isAskingBuyer.value = false;
  goTo('pubIndex?p=cloudstore&type=register');
}

const confirmBuyer = oneAtATime(async () => {
  const userAccount = phoneNumber(account.value);
  if (!userAccount) return toast('请输入出仓会员账号', 1000);
  const { id } = isOthers()
    ? { id: Number(phoneUser.value?.user_id) }
    : await askRecord<Payee>('phone/password/find_user_byuserphone', { user_phone: userAccount });
  const addresses = await addressBook({ userId: id }).find();
  // He may have turned back meanwhile, or typed another account.
  if (!isAskingBuyer.value || phoneNumber(account.value) !== userAccount) return;
  const [only] = addresses;
  if (goesToStore.value && only) return handOn(receiverOf(only), userAccount);
  buyer.value = { id, userAccount, addresses };
  chosenAddress.value = null;
  isWriting.value = !only;
  isAskingAddress.value = true;
});

const confirmAddress = oneAtATime(async () => {
  if (!buyer.value) return;
  const { id, userAccount, addresses } = buyer.value;
  if (!isWriting.value) {
    const address = addresses.find((one) => one.id === chosenAddress.value);
    return address ? handOn(receiverOf(address), userAccount) : toast('请先选择收货地址', 1000);
  }
  const fault = missingPart() ?? phoneFault();
  if (fault) return toast(fault, 1000);
  const receiver = await add_user_address(id, !addresses.length);
  if (isAskingAddress.value) handOn(receiver, userAccount);
});

/** The questions lie over the list of goods, one over the other. */
export const BuyerSheets = () => (
  <>
    <BuyerSheet />
    <AddressSheet />
    <ReceiverRegion />
  </>
);

const Answers = ({ cancel, isBusy }: { cancel: () => void; isBusy: boolean }) => (
  <div class="answers">
    <button type="button" class="button soft grey" onClick={cancel}>
      取消
    </button>
    <button type="submit" class="button" aria-busy={isBusy}>
      确认
    </button>
  </div>
);

/** Where the goods go to. The second is not offered yet. */
const ways = [
  { name: '出仓至收货地址', toStore: false },
  { name: '出仓至会员云仓', toStore: true },
];

function BuyerSheet() {
  const cancel = () => {
    isAskingBuyer.value = false;
  };
  return (
    <Sheet isOpen={isAskingBuyer} title="零售出仓" class="ship-sheet" isFirm>
      <Form class="ship-form" submit={confirmBuyer}>
        <header>
          <label for="buyer">出仓会员账号</label>
          {!isOthers() && (
            <button type="button" class="button soft" onClick={createNewUser}>
              新用户注册
            </button>
          )}
        </header>
        <input
          id="buyer"
          class="account"
          inputMode="tel"
          autocomplete="off"
          placeholder="请输入出仓会员账号"
          readOnly={isOthers()}
          value={account}
          onInput={({ currentTarget }) => {
            account.value = currentTarget.value;
          }}
        />
        <div class="ways">
          {ways.map(({ name, toStore }) => (
            <button
              key={name}
              type="button"
              class="choice"
              hidden={toStore}
              aria-pressed={toStore === goesToStore.value}
              onClick={() => {
                goesToStore.value = toStore;
              }}
            >
              {name}
            </button>
          ))}
        </div>
        <Answers cancel={cancel} isBusy={confirmBuyer.isBusy.value} />
      </Form>
    </Sheet>
  );
}

/** Lies over the question who gets the goods, which is there again when this one is closed. */
function AddressSheet() {
  const addresses = buyer.value?.addresses ?? [];
  const cancel = () => {
    isAskingAddress.value = false;
  };
  const setMode = () => {
    isWriting.value = !isWriting.value;
  };
  return (
    <Sheet
      isOpen={isAskingAddress}
      title={isWriting.value ? '填写收货地址' : '选择收货地址'}
      class="ship-sheet"
      isFirm
    >
      <Form class="ship-form" submit={confirmAddress}>
        {addresses.length > 0 && (
          <button type="button" class="button soft mode" onClick={setMode}>
            {isWriting.value ? '选择收货地址' : '添加收货地址'}
          </button>
        )}
        {isWriting.value ? (
          <div class="form-rows">
            <ReceiverFields region="请选择收货地址" detail="请输入详细地址：某小区808室" />
          </div>
        ) : (
          <ul>
            {addresses.map((address) => (
              <li key={address.id}>
                <button
                  type="button"
                  class="choice"
                  aria-pressed={address.id === chosenAddress.value}
                  onClick={() => {
                    chosenAddress.value = address.id;
                  }}
                >
                  <span>
                    <b>{address.consignee_name}</b> {address.phone}
                    <small>{addressLine(address)}</small>
                  </span>
                </button>
              </li>
            ))}
          </ul>
        )}
        <Answers cancel={cancel} isBusy={confirmAddress.isBusy.value} />
      </Form>
    </Sheet>
  );
}
