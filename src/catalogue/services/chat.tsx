import './chat.css';
import { signal } from '@preact/signals';
import { $_GET, asMember, drawLayer, noSession, ownSession, passing, phoneUser, toast } from 'shell';
import { serveInnerPage } from '../../ui/outer-page';
import { Cover } from '../../ui/over/cover';
import type { Merchant, Product } from '../records';

/** How long a conversation outlives its panel. */
const patience = 30 * 60_000;

const isOpen = signal(false);
/** The chat page, as long as it is loaded. */
const address = signal('');
/** How many answers have come while the panel was closed. */
export const unseenAnswers = signal(0);
let release: ReturnType<typeof setTimeout> | undefined;

type Shop = Pick<Merchant, 'id' | 'service_account' | 'merchant_name' | 'merchant_logo'>;

/** Opens the conversation with the product's shop, over this page. */
export function openChat(product: Product, findShop: () => Promise<Shop | null>): Promise<void> {
  return asMember({ name: 'openChat' }, async () => startup(product, await findShop()));
}

function startup(product: Product, merchant: Shop | null): void {
  const member = phoneUser.value;
  if (!member) return;
  if (!merchant?.service_account) return toast('客服暂时无法接通，请稍后再试', 1000);

  const { user_id, user_account, user_name, user_head } = member;
  passing.set('socketUser', { user_id, user_account, user_name, user_head });
  const { id, service_account, merchant_name, merchant_logo } = merchant;
  const shop = { merchant_id: id, merchant_account: service_account, merchant_name, merchant_logo };
  passing.set('socketMerchant', shop);
  passing.set('socketGoodDetails', product);

  clearTimeout(release);
  if (!address.value) {
    const query = new URLSearchParams({
      b: service_account,
      id: $_GET.id ?? '',
      iframe: '1',
      timer: String(Date.now()),
    });
    address.value = `websocket.html?${query}`;
  }
  isOpen.value = true;
  unseenAnswers.value = 0;
  drawLayer('servicebox', <ChatPanel shop={merchant_name} />);
}

/** Hides the panel. The conversation goes on behind it for a while, in case the shopper comes back. */
function close(): void {
  isOpen.value = false;
  clearTimeout(release);
  release = setTimeout(() => {
    address.value = '';
  }, patience);
}

serveInnerPage(() => document.querySelector<HTMLIFrameElement>('.chat-panel iframe'), {
  back: close,
  // It was another member's, and so may be this page, which is drawn anew then.
  end() {
    close();
    address.value = '';
    ownSession();
  },
  // The session has ended. Who is back finds the conversation open; who has put it away goes on looking at the product.
  toLogin() {
    if (isOpen.value) asMember({ name: 'openChat' }, () => Promise.reject(noSession()));
    else address.value = '';
  },
  hasNews() {
    if (!isOpen.value) unseenAnswers.value += 1;
  },
});

function ChatPanel({ shop }: { shop: string }) {
  return (
    <Cover label={`与${shop}的对话`} class="chat-panel" isOpen={isOpen.value} close={close}>
      <header class="title-bar">
        <button type="button" class="back" aria-label="返回" onClick={close} />
        <h1>{shop}</h1>
      </header>
      {address.value && <iframe src={address.value} title={`与${shop}的对话`} />}
    </Cover>
  );
}
