/** What a member has earned in one month by those whom he has brought. */
export interface Commission {
  userId: number;
  /** Who has brought him. */
  userRefereeId: number;
  userAccount: string;
  /** Orders, or yuan in wholesale. */
  productNum: number;
  subordTatleMoney: number;
  takeMoney: number;
}

export const blankCommission: Commission = {
  userId: 0,
  userRefereeId: 0,
  userAccount: '',
  productNum: 0,
  subordTatleMoney: Number.NaN,
  takeMoney: Number.NaN,
};
