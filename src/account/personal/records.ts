/** Of each of the three levels below the member: those who count, and all of them. */
export interface Fans extends Record<'a' | 'b' | 'c' | 'd' | 'e' | 'f', number> {
  sj_description?: string;
}

/** What the member's team has to reach for his next level. */
export interface FansGoal {
  sj_description?: string;
  sumTotalAmount?: number;
  teamAllConsumption?: number;
}

export interface Ranked {
  userName: string;
  rank: number;
  productNumber: number;
}

export interface Dividend {
  /** Why there is none. */
  errorData?: string | null;
  /** In units of 10^-12 token. */
  optionToken?: number | null;
  optionBonus?: number | null;
}
