/*
 * Answers requests about a member's vouchers: listing them by state, showing one, making its code
 * and writing it off. Vouchers are looked up through the member, and writing off is left to
 * writeOff, whether he confirms it himself or the back office plays the merchant.
 */
import { type Answers, refuse } from '../../answer';
import { voucherFor, vouchersOf, writeOff } from '../../data/vouchers';
import { numberedPage } from '../../lists';
import { codePicture } from '../../pictures/qr-code';

export const answers: Answers = {
  'phone/productWriteUser/select'({ mall, params, member }) {
    // The state is required: without one, Number gives NaN and the list is empty.
    const found = vouchersOf(mall, member()).filter(({ state }) => state === Number(params.state));
    return { records: numberedPage(found, params), total: found.length };
  },

  'phone/productWriteUser/selectById': ({ mall, params, member }) => voucherFor(mall, member(), params.id),

  /** The code that the merchant scans, for the holder alone. */
  'phone/productWriteUser/getWriteQrCode'({ mall, params, member }) {
    const own = member();
    const id = URL.canParse(params.url ?? '') ? new URL(params.url ?? '').searchParams.get('id') : '';
    // The id comes out of the url that goes into the code, so a code is made only for a voucher
    // the member holds.
    if (!vouchersOf(mall, own).some((voucher) => String(voucher.id) === id)) refuse('核销信息不存在');
    return codePicture(mall, params.url, { user_id: own.id });
  },

  'phone/productWriteUser/confirmWrite'({ mall, params, member }) {
    writeOff(mall, member(), params.id);
  },

  /** A merchant accepts the next voucher of the member. */
  'back-office/write-off'({ mall, member }) {
    const own = member();
    // State 0 is a voucher not yet used; the first such one is taken.
    const next = vouchersOf(mall, own).find(({ state }) => state === 0) ?? refuse('没有可核销的券');
    writeOff(mall, own, String(next.id));
    return `${next.title} 已核销`;
  },
};
