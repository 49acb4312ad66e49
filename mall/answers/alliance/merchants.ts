/*
 * Answers what a shopper browses among the alliance's merchants and their offers, and draws the
 * code by which a member is paid. Merchants are filtered by category, measured from the shopper's
 * place, cut off at reach and sorted, in that order. Both lists of offers end in listed, which
 * pages them and trims each record to the fields of a list. Nothing in the mall is changed here by
 * assignment; the sorted lists are copies.
 */
import type { ListedMerchant, ListedOffer, Offer } from '../../../src/alliance/records';
import { type Answers, refuse } from '../../answer';
import type { AllianceMerchant } from '../../data/alliance';
import { anyAllianceOrder } from '../../data/alliance-orders';
import { metresBetween } from '../../geography';
import { numberedPage } from '../../lists';
import { codePicture } from '../../pictures/qr-code';

type Fields = Record<string, string>;

/** Nobody goes further for a bowl of noodles, in metres. */
const reach = 50_000;

export const answers: Answers = {
  'alliancesClassification/select': ({ mall }) => mall.alliance.categories,

  /** The nearest first. Without a place there is no distance, and the order is the mall's own. */
  'alliancesBusiness/select'({ mall, params }) {
    const { anglex, angley, mainCategor, oneCategor, twoCategor } = params;
    // Number('') is 0, a real coordinate off Africa, so empty text is turned into NaN and
    // distanceFrom can tell that no place was given.
    const here = { lng: Number(anglex || Number.NaN), lat: Number(angley || Number.NaN) };
    // An empty or missing category lets every merchant through, so the three levels can be asked
    // for in any combination.
    const isIn = (asked: string | undefined, own: number) => !asked || Number(asked) === own;
    // An unknown distance counts as 0 in the filter and in the sort. Without a place everyone is
    // thus within reach and equal, and as the sort is stable the mall's order stays. With one, a
    // merchant at 50,000 metres is still listed and one at 50,001 is not.
    const found = [...mall.alliance.merchants.values()]
      .filter(
        (merchant) =>
          isIn(mainCategor, merchant.mainCategor) &&
          isIn(oneCategor, merchant.oneCategor) &&
          isIn(twoCategor, merchant.twoCategor),
      )
      .map((merchant) => ({ merchant, distance: distanceFrom(here, merchant) }))
      .filter(({ distance = 0 }) => distance <= reach)
      .toSorted((a, b) => (a.distance ?? 0) - (b.distance ?? 0))
      .map(({ merchant: { id, logo, alliancesName, alliancesDescribe }, distance }): ListedMerchant => {
        return { id, logo, alliancesName, alliancesDescribe, distance };
      });
    return { dataList: numberedPage(found, params), total: found.length };
  },

  'alliancesBusiness/getById': ({ mall, params }) =>
    mall.alliance.merchants.get(Number(params.id)) ?? refuse('商家不存在'),

  'alliancesProduct/select'({ mall, params }) {
    const own = [...mall.alliance.offers.values()].filter(
      ({ alliancesId }) => alliancesId === Number(params.alliancesId),
    );
    return listed(own, params);
  },

  'alliancesProduct/getById': ({ mall, params }) =>
    mall.alliance.offers.get(Number(params.id)) ?? refuse('商品已下架'),

  /** Other offers, those of the same kind before the others. */
  'alliancesProduct/guessLike'({ mall, params }) {
    const { offers, merchants } = mall.alliance;
    const order = anyAllianceOrder(mall, params.orderNumber);
    // Without a known order there is no visited merchant. The city then falls back to 杭州市, and the
    // categories no longer put one offer before another.
    const visited = merchants.get(order?.alliancesId ?? 0);
    // Gives 0 for the category of the visited merchant and 1 for others, so that the ascending
    // sort puts the same kind first and leaves the order within each group alone.
    const kindOf = ({ alliancesId }: Offer) =>
      Number(merchants.get(alliancesId)?.mainCategor !== visited?.mainCategor);
    const isNear = ({ alliancesBusiness: { city } }: Offer) => city === (visited?.city ?? '杭州市');
    const found = [...offers.values()]
      .filter((offer) => isNear(offer) && offer.id !== order?.alliancesProductId)
      .toSorted((a, b) => kindOf(a) - kindOf(b));
    return listed(found, params);
  },

  /** The picture of a code that leads to the page where others pay the member. */
  'phone/user/receivables_code'({ mall, params, member }) {
    // new URL throws on malformed text, hence the test before it. The phone in the link must be
    // the member's own account, so nobody gets a code here that pays someone else.
    const phone = URL.canParse(params.url ?? '') ? new URL(params.url ?? '').searchParams.get('phone') : '';
    if (phone !== member().user_account) refuse('收款账号不正确');
    return codePicture(mall, params.url);
  },
};

function distanceFrom(here: { lng: number; lat: number }, { anglex, angley }: AllianceMerchant) {
  // Either coordinate missing makes the place unknown; measuring with NaN would yield no usable
  // distance.
  if (Number.isNaN(here.lng) || Number.isNaN(here.lat)) return undefined;
  return metresBetween(here, { lng: anglex, lat: angley });
}

function listed(offers: Offer[], params: Fields) {
  const records = numberedPage(offers, params).map(
    ({ id, productType, coverImage, title, describe, price, integral }): ListedOffer => {
      return { id, productType, coverImage, title, describe, price, integral };
    },
  );
  // The total is taken from the unpaged list, while records holds one page.
  return { records, total: offers.length };
}
