import { asText, picture, place, withIcon } from './drawing';
import { qrCode } from './qr-code';

/** What a product's poster shows. The link is in its QR code. */
export interface Poster {
  name: string;
  remarks: string;
  price: string;
  icon: string;
  member: string;
  head: string;
  link: string;
}

/** The path of the poster's picture. It holds all that the poster shows, so nothing has to be kept. */
export const posterPath = (poster: Poster) =>
  `/posters/${Buffer.from(JSON.stringify(poster)).toString('base64url')}.svg`;

export function drawPoster(path = ''): string | undefined {
  const poster = read<Poster>(path);
  if (!poster) return;
  const { name, remarks, price, member, head, link } = poster;
  const [yuan, cents] = price.split('.');
  const [first = '', second = ''] = inLines(name, 20);
  const face = withIcon(head, (body) => place(body, 18, 15, 26)) ?? '';
  return withIcon(poster.icon, (body) =>
    picture(
      300,
      462,
      `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#fff4ea"/><stop offset="1" stop-color="#f7e6d6"/>
</linearGradient></defs><path fill="#fff" d="M0 0h300v462H0z"/>
<g font-family="PingFang SC, Noto Sans CJK SC, sans-serif" fill="#1f1d1b">
<circle cx="31" cy="28" r="16" fill="#f4f0e4"/>${face}
<text x="56" y="26" font-size="12" font-weight="600">${asText(member)}</text>
<text x="56" y="41" font-size="10" fill="#a8a29c">推荐给你一件好东西</text>
<rect x="14" y="54" width="272" height="250" rx="12" fill="url(#sky)"/>${place(body, 66, 95, 168)}
<g font-size="13" font-weight="600"><text x="14" y="328">${asText(first)}</text><text x="14" y="346">${asText(second)}</text></g>
<text x="14" y="388" fill="#f0412c" font-weight="700" font-size="15">￥<tspan font-size="28">${asText(yuan ?? '')}</tspan>${
        cents ? `.${asText(cents)}` : ''
      }</text>
<text x="14" y="410" font-size="10" fill="#6f6a65">${asText(inLines(remarks, 17)[0] ?? '')}</text>
<text x="14" y="444" font-size="10" fill="#a8a29c">长按或扫描二维码购买</text>
${qrCode(link, 198, 360, 88)}</g>`,
    ),
  );
}

/** What a picture shows, from its path. */
export function read<Shown>(path: string): Shown | undefined {
  try {
    return JSON.parse(Buffer.from(path, 'base64url').toString());
  } catch {
    return;
  }
}

/** Lines of a text, each as wide as `width` Chinese characters. */
function inLines(text: string, width: number): string[] {
  const lines: string[] = [''];
  let room = width;
  for (const letter of text) {
    const size = letter < '\u0100' ? 0.55 : 1;
    if (room < size) {
      lines.push('');
      room = width;
    }
    room -= size;
    lines[lines.length - 1] += letter;
  }
  return lines;
}
