/*
 * Draws a member's poster and certificate from what their paths carry. `ownPicture` writes the
 * values as JSON in base64url into the path; the drawing functions get that part back and decode
 * it with `read`. Whoever asks can put other values there, so texts from the path pass through
 * `asText`. What can't be decoded yields no picture.
 */
import { asText, picture, place, scenes, shadow, withIcon } from './drawing';
import { read } from './poster';
import { qrCode } from './qr-code';

/** A member's poster, which brings newcomers to the mall in his name. */
export interface Invitation {
  /** One of the mall's designs, from 1 on. */
  kind: number;
  member: string;
  link: string;
}

/** A member's certificate of his level. */
export interface Certificate {
  member: string;
  phone: string;
  level: string;
  number: string;
}

/** The path of such a picture. It holds all that the picture shows, so nothing has to be kept. */
export const ownPicture = (kind: 'invitations' | 'certificates', shown: Invitation | Certificate) =>
  `/${kind}/${Buffer.from(JSON.stringify(shown)).toString('base64url')}.svg`;

/**
 * `kind` counts from 1 and stands in the paths, so a design put in anywhere but at the end changes
 * what existing paths show.
 */
export const invitationKinds = [
  { icon: 'wrapped-gift', headline: '好东西，一起用', line: '扫码成为会员，红包马上到账' },
  { icon: 'honey-pot', headline: '从产地到餐桌', line: '会员价，少走的路都还给你' },
  { icon: 'handshake', headline: '来做我的伙伴', line: '自用省钱，分享有收益' },
];

const text = 'font-family="PingFang SC, Noto Sans CJK SC, sans-serif"';

export function drawInvitation(path = ''): string | undefined {
  // A path that can't be decoded leaves `link` undefined, which ends at the check below.
  const { kind = 1, member, link } = read<Invitation>(path) ?? {};
  const design = invitationKinds[kind - 1];
  // Kinds 1, 2 and 3 get the scenes at index 2, 4 and 1: for the last, 3 * 2 = 6 and 6 % 5 = 1.
  const scene = scenes[(kind * 2) % scenes.length];
  if (!design || !scene || !link) return;
  // The icon, 144 wide from 78 and 138, has its middle at 150 and 210, like the circle behind it.
  // The code of 92 keeps 14 units to its white field's edge on the left, above and below.
  return withIcon(design.icon, (body) =>
    picture(
      300,
      480,
      `<defs>${shadow(5)}<linearGradient id="scene" x2=".4" y2="1"><stop stop-color="${scene.from}"/>
<stop offset="1" stop-color="${scene.to}"/></linearGradient></defs><path fill="url(#scene)" d="M0 0h300v480H0z"/>
<circle cx="150" cy="210" r="112" fill="#fff" fill-opacity=".25"/><g filter="url(#shadow)">${place(body, 78, 138, 144)}</g>
<g ${text} fill="${scene.ink}"><text x="150" y="66" font-size="30" font-weight="700" text-anchor="middle">${design.headline}</text>
<text x="150" y="92" font-size="13" text-anchor="middle" fill-opacity=".8">${design.line}</text>
<rect x="16" y="344" width="268" height="120" rx="14" fill="#fff"/>${qrCode(link, 30, 358, 92)}
<text x="140" y="396" font-size="16" font-weight="600">${asText(member ?? '')}</text>
<text x="140" y="420" font-size="12" fill-opacity=".8">邀请你加入商城</text></g>`,
    ),
  );
}

export function drawCertificate(path = ''): string | undefined {
  const shown = read<Certificate>(path);
  if (!shown) return;
  const { member, phone, level, number } = shown;
  // `name` is one of the fixed labels below and goes in as it is, while `value` comes from the
  // path and is escaped.
  const line = (y: number, name: string, value: string) =>
    `<text x="60" y="${y}" fill="#8a744a">${name}</text><text x="128" y="${y}" font-weight="600">${asText(value)}</text>`;
  return withIcon('crown', (body) =>
    picture(
      300,
      420,
      `<path fill="#fffaf0" d="M0 0h300v420H0z"/><g fill="none" stroke="#d9b46a"><path stroke-width="4" d="M12 12h276v396H12z"/>
<path d="M19 19h262v382H19z"/></g>${place(body, 122, 36, 56)}
<g ${text} fill="#3c2d10"><text x="150" y="130" font-size="26" font-weight="700" text-anchor="middle">授权证书</text>
<g font-size="14">${line(180, '姓名', member)}${line(210, '账号', phone)}${line(240, '等级', level)}${line(270, '编号', number)}</g>
<text x="150" y="312" font-size="12" text-anchor="middle">兹授权以上会员在本商城推广与经销商品</text></g>
<circle cx="216" cy="354" r="28" fill="none" stroke="#d0281a" stroke-width="2.500"/>
<text x="216" y="359" ${text} font-size="13" font-weight="700" fill="#d0281a" text-anchor="middle">已授权</text>`,
    ),
  );
}
