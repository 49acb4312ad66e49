/** An agent directly below another one. */
export interface NextAgent {
  user_id: number;
  /** The person, and what he calls his business. */
  user_name: string;
  agent_name: string;
  province: string;
  city: string;
  region: string;
}

/** The kinds of agents who have others below them: the area of their own, and that of those others. */
const areas: Record<string, [own: keyof NextAgent, next: keyof NextAgent] | undefined> = {
  province: ['province', 'city'],
  city: ['city', 'region'],
  region: ['region', 'agent_name'],
};

/** The title of the page about an agent of this kind, by the first of those below him. */
export function titleOf(agentType = '', first?: NextAgent): string {
  const area = areas[agentType]?.[0];
  if (!area) return '零售店';
  return first ? `${first[area]}代理` : '';
}

export function nameOf(agentType = '', agent: NextAgent): string {
  const area = areas[agentType]?.[1];
  return area && agent[area] ? `${agent[area]}代理` : agent.agent_name || agent.user_name;
}
