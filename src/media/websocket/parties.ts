import { $_GET, decoded, passing, phoneUser, stored } from 'shell';
import type { ChatMember, ChatShop } from '../../stored';

/** The page speaks for the shop. */
export const isService = $_GET.service === '1';

/** One side of the conversation. */
export interface Party {
  id: number;
  account: string;
  name?: string;
  face?: string | null;
}

/**
 * Who talks to whom. The page that has led here says so: in this tab, or where the app shows the two in web views of
 * their own, in what they share. What it has said about another conversation doesn't count.
 */
export function findParties(): { own: Party; other: Party } | null {
  const [a, b] = [decoded($_GET.a), decoded($_GET.b)];
  const said = [
    { member: passing.record('socketUser'), shop: passing.record('socketMerchant') },
    { member: stored.record('socketUser'), shop: stored.record('socketMerchant') },
  ];
  for (const { member, shop } of said) {
    if (!member || !shop) continue;
    const wanted = isService ? [a, b] : [b, phoneUser.value?.user_account];
    if (shop.merchant_account !== wanted[0] || member.user_account !== wanted[1]) continue;
    passing.set('socketUser', member);
    passing.set('socketMerchant', shop);
    return isService
      ? { own: ofShop(shop), other: ofMember(member) }
      : { own: ofMember(member), other: ofShop(shop) };
  }
  return null;
}

const ofMember = ({ user_id, user_account, user_name, user_head }: ChatMember): Party => ({
  id: user_id,
  account: user_account,
  name: user_name,
  face: user_head,
});

const ofShop = ({ merchant_id, merchant_account, merchant_name, merchant_logo }: ChatShop): Party => ({
  id: merchant_id,
  account: merchant_account,
  name: merchant_name,
  face: merchant_logo,
});
