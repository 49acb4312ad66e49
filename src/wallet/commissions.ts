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
