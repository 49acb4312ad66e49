import { drawnCode } from '../../src/ui/pictures/drawn-code';
import { refuse } from '../answer';
import type { Mall } from '../mall';
import { picture } from './drawing';

/** The operator's sites, by the first label of their hosts. The phone in a browser tab has the pages under its own. */
const sites = ['shop', 'health', 'e', 'agent', 'near', 'alliance', 'app', 'wechat'];

/** A link that the mall may draw: whoever scans it trusts the picture, so it leads to the operator's own sites only. */
export function ownLink({ files }: Mall, url = ''): URL {
  const link = URL.canParse(url) ? new URL(url) : refuse('链接无效');
  const { host, protocol } = new URL(files);
  const isOwn = sites.some((site) => link.host === host.replace('files', site));
  return isOwn && link.protocol === protocol ? link : refuse('链接无效');
}

/** The address of a picture with a link's code. */
export function codePicture(
  mall: Mall,
  url: string | undefined,
  fields: Record<string, string | number> = {},
) {
  const link = ownLink(mall, url);
  for (const [name, value] of Object.entries(fields)) link.searchParams.set(name, String(value));
  return `${mall.files}/codes/${Buffer.from(link.href).toString('base64url')}.svg`;
}

export function drawCode(path = ''): string {
  const link = Buffer.from(path, 'base64url').toString();
  return picture(100, 100, `<path fill="#fff" d="M0 0h100v100H0z"/>${qrCode(link, 4, 4, 92)}`);
}

/** A link as a QR code of `size`, to stand in a picture. */
export function qrCode(link: string, x: number, y: number, size: number): string {
  const { path, size: dots } = drawnCode(link);
  return `<path transform="translate(${x} ${y}) scale(${size / dots})" d="${path}" shape-rendering="crispEdges"/>`;
}
