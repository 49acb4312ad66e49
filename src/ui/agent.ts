import { askRecord, isRefused, phoneUser, Refusal, stored, tell } from 'shell';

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

/** Asks the mall who the member is as an agent, and keeps it for other pages; null for those who are none. */
export async function findAgent(): Promise<AgentRecord | null> {
  const question = { user_id: phoneUser.value?.user_id };
  const record = await askRecord<AgentRecord>('phone/agent/order/find_operat_grade', question).catch(
    async (reason) => {
      // The mall may also refuse whoever is no agent.
      if (!isRefused(reason)) throw reason;
      await tell(reason);
      return null;
    },
  );
  keepAgent(record);
  return record?.operatGrade ? record : null;
}

/** The retail store that the member runs. Whoever runs none reads `otherwise` in place of the page. */
export async function findStore(otherwise = '仅零售店可以使用'): Promise<StoredAgent> {
  const kept = () => stored.record('agentData');
  const store = kept() ?? ((await findAgent()) && kept());
  if (store) return store;
  throw new Refusal('none', otherwise);
}

/** Whether the member runs a retail store; else he may be an agent for a region, or none. */
export async function isRetailStore(): Promise<boolean> {
  if (!stored.text('is_retail_store')) await findAgent();
  return stored.text('is_retail_store') === '1';
}

function keepAgent(record: AgentRecord | null): void {
  const grade = record?.operatGrade;
  if (!record || !grade) return stored.remove('is_retail_store', 'agentData');
  const is_retail_store = Number(grade.is_retail_store);
  stored.set('is_retail_store', String(is_retail_store));
  if (is_retail_store !== 1) return stored.remove('agentData');
  const fields: (keyof AgentRecord)[] = [
    'agent_admin',
    'agent_detailed_address',
    'agent_log',
    'agent_name',
    'agent_phone',
    'city',
    'city_code',
    'id',
    'province',
    'province_code',
    'region',
    'region_code',
  ];
  const kept = fields.map((name) => [name, record[name]]);
  stored.set('agentData', { ...Object.fromEntries(kept), is_retail_store } as StoredAgent);
}
