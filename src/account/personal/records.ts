/** What a level allows in one matter. */
export interface Permission {
  dict_code: number;
  /** "1" allows it. For paying it is the list of the ways. */
  permission?: string | number | null;
  /** The place of its tool, the smallest first. */
  preorder?: string | number | null;
}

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

/** The member as an agent of the mall. */
export interface AgentRecord {
  id: number;
  operatGrade?: {
    grade_name: string;
    /** 1 a retail store, 0 an agent for a region. */
    is_retail_store: number;
  } | null;
  agent_name: string;
  agent_admin: string;
  agent_phone: string;
  agent_log: string;
  agent_detailed_address: string;
  province: string;
  province_code: string;
  /** Empty for the agent of a whole province, as `region` is for that of a city. */
  city: string;
  city_code: string;
  region: string;
  region_code: string;
}

/** What other pages know of the retail store that the member runs. */
export type StoredAgent = Omit<AgentRecord, 'operatGrade'> & { is_retail_store: number };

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
