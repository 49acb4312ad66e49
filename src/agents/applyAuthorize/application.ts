import { signal } from '@preact/signals';
import { ask, send } from 'shell';
import { type Needed, needed } from '../../ui/waiting/needed';
import type { DealerApplication } from './records';
import { giftBoxes } from './rules';

const endpoint = 'phone/applicationDistributionAuthorization';

export const getOne = () => ask<DealerApplication | null>(`${endpoint}/getOne`);

/** What the member has applied with; the record is null when he never has. */
export const application = needed(async () => ({ record: await getOne() }));

/** He is changing what was refused. */
export const isChanging = signal(false);

/** The mall has what is in the form, and nothing more can be sent from there. */
export const isSent = signal(false);

/** How many orders count for him: with 1 those of this year, else of this month. */
export const dealerCriteria = (isNextYear?: 0 | 1): Needed<number> =>
  needed(async () => {
    const question = { productIds: giftBoxes.join(), isNextYear };
    const answer = await send<{ productNumber?: number } | null>(
      `${endpoint}/dealerApplicationCriteria`,
      question,
    );
    return Number(answer?.productNumber ?? 0);
  });
