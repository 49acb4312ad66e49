/*
 * Shows where the goods go: the ways of delivery, then either the shopper's address or the store
 * in which he collects them. Choices go through chooseMode and chooseStore, and the computed
 * signals of the delivery module bring the result back to the screen. Each block tells apart a
 * failed request, one still running and an answer. Contact repeats the address elsewhere on the
 * page once the shopper has scrolled.
 */
import './destination.css';
import { signal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { goTo } from 'shell';
import { regionText } from '../../ui/forms/regions';
import { Sheet } from '../../ui/over/sheet';
import { askForMissing, Missing } from '../../ui/waiting/needed';
import { type PickupStore, storeAddress } from '../stores';
import { isAddressMissing, isFindingAddress, toAddresses, userAddress } from './address';
import {
  areStoresMissing,
  chooseMode,
  chooseStore,
  collectingStore,
  deliveryFault,
  distributionMode,
  isFindingStores,
  modeNames,
  modes,
  modesOffered,
  operatGrade,
  shopStore,
} from './delivery';

/**
 * StoreBlock opens the sheet through this signal and StoreChooser closes it, so it lives outside
 * both.
 */
const isChoosingStore = signal(false);

/** Where the goods go, or where the shopper collects them. */
export function Destination() {
  // In this mode StoreBlock shows the fault itself, so the line for faults below is left to the
  // other modes.
  const isCollected = distributionMode.value === modes.pickUp;
  return (
    <section class="block destination">
      {modesOffered.value.length > 1 && (
        <fieldset class="delivery-modes" aria-label="配送方式">
          {modesOffered.value.map((mode) => (
            <button
              key={mode}
              type="button"
              aria-pressed={mode === distributionMode.value}
              onClick={() => chooseMode(mode)}
            >
              {modeNames[mode]}
            </button>
          ))}
        </fieldset>
      )}
      {isCollected ? <StoreBlock /> : <AddressBlock />}
      {!isCollected && deliveryFault.value && <p class="fault">{deliveryFault.value}</p>}
      <StoreChooser />
    </section>
  );
}

const WaitingPlace = () => (
  <div class="place waiting" role="status" aria-label="正在加载">
    <i />
    <i />
    <i />
  </div>
);

function AddressBlock() {
  const address = userAddress.value;
  // Failure is looked at first, or a request that brought nothing would end in the invitation to
  // choose an address.
  if (isAddressMissing.value)
    return (
      <button type="button" class="place" onClick={askForMissing}>
        收货地址加载失败，点击重试
      </button>
    );
  // An address that is already known stays on the screen during a new search; only aria-busy tells
  // of it.
  if (!address && isFindingAddress.value) return <WaitingPlace />;
  return (
    <button type="button" class="place go" aria-busy={isFindingAddress.value} onClick={toAddresses}>
      {address ? (
        <>
          <small>{regionText(address)}</small>
          <strong class="two-lines">{address.detailed_address}</strong>
          <span>
            {address.consignee_name}　{address.phone}
          </span>
        </>
      ) : (
        <strong>请选择收货地址</strong>
      )}
    </button>
  );
}

function StoreBlock() {
  const store = collectingStore.value;
  // Stores come from one of two questions: shopStore for a shop that hands out its own goods, else
  // the search around the address. Each has its own sign of failure and its own retry.
  if (shopStore.isMissing.value) return <Missing of={shopStore} />;
  if (areStoresMissing.value)
    return (
      <button type="button" class="place" onClick={askForMissing}>
        门店加载失败，点击重试
      </button>
    );
  // Once the search is over without a store, deliveryFault holds the words for it; before that it
  // is empty, hence the placeholder.
  if (!store) return isFindingStores.value ? <WaitingPlace /> : <p class="place">{deliveryFault.value}</p>;
  // With one store there is nothing to change to; from two on the button appears.
  const isOneOfMany = operatGrade.value.length > 1;
  return (
    <div class="place store">
      <StoreName of={store} />
      <span>
        {store.agentAdmin} {store.agentPhone}
      </span>
      <span>{storeAddress(store)}</span>
      {isOneOfMany && (
        <button
          type="button"
          class="change"
          onClick={() => {
            isChoosingStore.value = true;
          }}
        >
          更换门店
        </button>
      )}
    </div>
  );
}

/** It leads to the shop itself. */
const StoreName = ({ of: { agentName, merchantIds, userId } }: { of: PickupStore }) => (
  <button type="button" class="name" onClick={() => goTo(`offlineStore?mid=${merchantIds}&uid=${userId}`)}>
    {agentName}
  </button>
);

function StoreChooser() {
  const choose = (store: PickupStore) => {
    // This keeps only the id. collectingStore then finds the same object in operatGrade, which is
    // why the list can mark the pressed entry by identity.
    chooseStore(store);
    isChoosingStore.value = false;
  };
  return (
    <Sheet isOpen={isChoosingStore} title="选择线下店铺" class="store-chooser">
      <ul>
        {operatGrade.value.map((store) => (
          <li key={store.id}>
            <StoreName of={store} />
            <button
              type="button"
              aria-pressed={store === collectingStore.value}
              onClick={() => choose(store)}
            >
              <span>
                {store.agentAdmin}　{store.agentPhone}
              </span>
              <span>{storeAddress(store)}</span>
            </button>
          </li>
        ))}
      </ul>
    </Sheet>
  );
}

/**
 * Nothing sets it back, so the address stays once shown, also after scrolling up again.
 */
const hasScrolled = signal(false);

/** Whoever has left the address behind sees it again beside the ways to pay. */
export function Contact() {
  // The hook has to stand before the early return below: the listener is needed just while nothing
  // is shown yet, and hooks must run in the same order at each drawing.
  useEffect(() => {
    const look = () => {
      // The limit itself doesn't count: at 113 the address stays hidden, at 114 it appears.
      if (window.scrollY > 113) hasScrolled.value = true;
    };
    window.addEventListener('scroll', look, { passive: true });
    return () => window.removeEventListener('scroll', look);
  }, []);
  const address = userAddress.value;
  if (!address || !hasScrolled.value) return null;
  return (
    <section class="block contact">
      <p>　收货人：{address.consignee_name}</p>
      <p>联系电话：{address.phone}</p>
      <p>
        收货地址：{regionText(address)} {address.detailed_address}
      </p>
    </section>
  );
}
