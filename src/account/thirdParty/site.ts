/** What the viewer has to know of an outside page before it shows it. Only the host tells: nobody can forge that. */
export interface Site {
  address: string;
  /** WeChat lets nobody frame its articles. */
  isWeChat: boolean;
  /** It is one of the operator's own, and leads back to the shop. The others stand below a bar with their host. */
  isOwn: boolean;
  host: string;
  /** The operator's name for it. */
  title?: string;
}

interface Operator {
  /** The operator's sites by edition, with the shop itself as the first: "//shop.example.com". */
  sites: Record<number, string>;
  titles: Record<number, string>;
  /** Hosts of his that show what others have written. */
  open: string[];
}

/** Null for what is no address of a web page. */
export function siteAt(address: string, { sites, titles, open }: Operator): Site | null {
  const url = webAddress(address);
  if (!url) return null;
  const hostOf = (site = '') => site.replace(/^\/\//, '');
  const domain = hostOf(sites[1]).replace(/^[^.]*/, '');
  const edition = Object.keys(sites).find((edition) => hostOf(sites[Number(edition)]) === url.host);
  const isWeChat = url.hostname.includes('weixin');
  return {
    address: url.href,
    isWeChat,
    isOwn: !isWeChat && Boolean(domain) && url.host.endsWith(domain) && !open.includes(url.host),
    host: url.host,
    title: titles[Number(edition)],
  };
}

function webAddress(address: string): URL | null {
  try {
    const url = new URL(address);
    return /^https?:$/.test(url.protocol) ? url : null;
  } catch {
    return null;
  }
}

/** What waits for a script to show it. */
const shownAtOnce = '[style*="visibility: hidden"] { visibility: visible !important; opacity: 1 !important }';

/**
 * An article as a reader without scripts can show it: texts and pictures that a script would have brought are there at
 * once. Its addresses are relative to where it came from, whose pictures are not for guests from other sites.
 */
export function readable(article: string, address: string): string {
  const text = article.replace(/data-src/g, 'src').replace(/<script[\s\S]*?<\/script>/gi, '');
  const head = `<!doctype html><meta charset="utf-8"><meta name="referrer" content="no-referrer">
<base href="${address.replace(/"/g, '%22')}" target="_self"><style>${shownAtOnce}</style>`;
  return head + text;
}
