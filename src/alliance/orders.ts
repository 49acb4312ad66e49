import { goTo } from 'shell';
import { hasMoney } from '../orders/alliance';
import { findAllianceOrder } from '../orders/shared';

export const isPaid = async (orderNumber: string) => hasMoney(await findAllianceOrder(orderNumber));

const tabs = { all: 0, unpaid: 1, unused: 2, complete: 4 };

/** Leads to the member's orders at merchants of the alliance, in place of this page. */
export const toOrders = (which: keyof typeof tabs) => goTo(`order1?key=${tabs[which]}&alliance=1`, 'replace');

/** The list in which a paid order stands: an offer is still to be used, a payment to the merchant himself is over. */
export const listOfPaid = (isOffer: boolean) => (isOffer ? 'unused' : 'complete');
