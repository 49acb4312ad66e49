import { askList, phoneUser } from 'shell';

/** A member's level, which he can buy as a card. */
export interface Level {
  id: number;
  starName: string;
  /** Its place among the levels. */
  starSort: number;
  vemkImage: string;
  vemkPrice: number | string;
  /** In years. */
  vemkValidity: number | string;
  /** The most thousandths of a quota that his releases can bring a day. */
  accelerateReleaseNumber?: number | string;
}

/** All levels, in the mall's order. */
export const get_starList = () => askList<Level>('phone/star/selectList');

/** Whether the member is on this level now. */
export const isOwn = ({ id }: Level) => Number(id) === Number(phoneUser.value?.user_star);

export const validityOf = ({ vemkValidity }: Level) =>
  Number(vemkValidity) < 100 ? `${vemkValidity}年` : '永久';
