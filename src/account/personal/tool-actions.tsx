import { agentDomain, goTo, handOver, openPage, phoneUser, siteOf } from 'shell';
import { showCertificate, showQrCode } from './pictures';
import type { ToolAction } from './tools';

/** Opens one of the operator's other sites, which takes the member's session over. */
function toSite(site: string): void {
  const address = handOver(site);
  // Some of them know a member by his number only.
  if (address === site) openPage(site);
  else goTo(`${address}&userid=${phoneUser.value?.user_id}`);
}

export const toolActions: Record<ToolAction, () => void> = {
  showQrCode,
  showCertificate,
  toAgentSite: () => toSite(agentDomain),
};

/** The edition in which shoppers buy. */
const mainMall = 1;

export const backToMall = (): void => toSite(siteOf(mainMall) ?? '');
