import { agentDomain, goTo, handOver, isApp, openPage, siteOf } from 'shell';
import { showCertificate, showQrCode } from './pictures';
import type { ToolAction } from './tools';

/** Opens one of the operator's other sites, which takes the member's session over. The app shows it with a way back. */
const toSite = (site: string): void => (isApp() ? goTo(site) : openPage(handOver(site)));

export const toolActions: Record<ToolAction, () => void> = {
  showQrCode,
  showCertificate,
  toAgentSite: () => toSite(agentDomain),
};

/** The edition in which shoppers buy. */
const mainMall = 1;

export const backToMall = (): void => toSite(siteOf(mainMall) ?? '');
