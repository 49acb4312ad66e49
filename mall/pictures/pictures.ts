import { asText, pick, picture, place, scenes, shadow, withIcon } from './drawing';
import { drawCertificate, drawInvitation } from './own-pictures';
import { drawPoster } from './poster';
import { drawCode } from './qr-code';
import { drawTile } from './tile';

/**
 * The shop's pictures, drawn when they are asked for. Their addresses say what they show:
 *
 * - `/goods/<icon>.svg` a product on a soft tint; `/goods/<icon>/2.svg` to `4.svg` show it from closer, in a row,
 *   and on a table
 * - `/icons/<icon>.svg` the icon alone, `/avatars/<icon>.svg` a member, `/logos/<icon>.svg` a merchant
 * - `/banners/<icon>/<headline>/…/<line>.svg` a wide picture: one or two lines of headline and a smaller one
 * - `/adverts/<icon>/<headline>/…/<line>/<button>.svg` the same for a pop-up, tall and with a button
 * - `/tiles/<width>x<height>/…` the same in any size, see `drawTile`
 * - `/cells/<icon>.svg` a cell of the quiz, with room for a word below
 * - `/badges/<word>.svg` a mark to stand before a name
 * - `/ways/<character>.svg` the mark of a way to pay
 * - `/tabs/<tab>.svg` and `/tabs/<tab>-on.svg` the tab bar's icons, `-molta` in place of `-on` in that theme's colours
 * - `/posters/<what it shows>.svg` a product to recommend, see `posterPath`
 * - `/invitations/<what it shows>.svg` and `/certificates/<what it shows>.svg`, see `ownPicture`
 * - `/codes/<link>.svg` a QR code, see `codePicture`
 * - `/campaigns/<name>.svg` a picture of one of the operators' campaigns
 * - `/logo.svg`
 *
 * `<icon>` is a name of the icon set "fluent-emoji-flat".
 */
export function drawPicture(path: string): string | undefined {
  const [kind = '', ...parts] = path
    .replace(/^\//, '')
    .replace(/\.svg$/, '')
    .split('/');
  const draw = Object.hasOwn(kinds, kind) ? kinds[kind] : undefined;
  return draw?.(...parts);
}

const kinds: Record<string, (...parts: string[]) => string | undefined> = {
  goods,
  icons: (icon) => withIcon(icon, (body) => picture(32, 32, body)),
  cells: (icon) => withIcon(icon, (body) => picture(115, 115, place(body, 29.5, 16, 56))),
  avatars: (icon) => withIcon(icon, (body) => onTint(icon, place(body, 14, 14, 72))),
  logos: (icon) => withIcon(icon, (body) => onTint(icon, place(body, 22, 22, 56))),
  banners: banner,
  adverts: advert,
  badges: badge,
  ways: way,
  tabs: tab,
  posters: drawPoster,
  invitations: drawInvitation,
  certificates: drawCertificate,
  codes: drawCode,
  tiles: drawTile,
  campaigns: (name = '') => drawTile(...(campaigns[name] ?? [])),
  logo: () => logo,
};

/** What an operator has drawn for a page of his own. */
const campaigns: Record<string, [size: string, icon: string, headline: string, line: string]> = {
  'upgrade-1': ['375x330', 'crown', '升级达人', '好物省着买，分享有收益'],
  'upgrade-2': ['375x130', 'wrapped-gift', '任选一件', '付款后立即升级'],
  'upgrade-3': ['375x130', 'money-bag', '自购省钱', '每一单都按达人价'],
  'upgrade-4': ['375x130', 'speech-balloon', '专人服务', '有问题随时找得到人'],
  'upgrade-5': ['375x130', 'handshake', '一起成长', '带上朋友，一起省'],
};

const tints = ['#f7eee4', '#eef3ea', '#f6ecec', '#ecf1f5', '#f4f0e4', '#f1edf5'];

function goods(icon = '', view = '1'): string | undefined {
  const views: Record<string, (body: string) => string> = {
    1: (body) => place(body, 19, 19, 62),
    2: (body) => place(body, -8, 4, 108),
    3: (body) => place(body, 6, 40, 40) + place(body, 54, 40, 40) + place(body, 25, 27, 50),
    4: (body) => `<path fill="#fff" fill-opacity=".7" d="M0 70h100v30H0z"/>${place(body, 23, 22, 54)}`,
  };
  const draw = Object.hasOwn(views, view) ? views[view] : undefined;
  return draw && withIcon(icon, (body) => onTint(icon, `<g filter="url(#shadow)">${draw(body)}</g>`));
}

function banner(icon = '', ...texts: string[]): string | undefined {
  const scene = pick(scenes, icon);
  const line = texts.pop() ?? '';
  const headline = texts
    .map((text, row) => `<text x="18" y="${42 + row * 28}">${asText(text)}</text>`)
    .join('');
  const below = 36 + texts.length * 28;
  return withIcon(icon, (body) =>
    picture(
      351,
      138,
      `<defs>${shadow(4)}<linearGradient id="scene" x2="1" y2=".5"><stop stop-color="${scene.from}"/>
<stop offset="1" stop-color="${scene.to}"/></linearGradient></defs><path fill="url(#scene)" d="M0 0h351v138H0z"/>
<g filter="url(#shadow)">${place(body, 214, 14, 124)}</g>
<g fill="${scene.ink}" font-family="PingFang SC, Noto Sans CJK SC, sans-serif"><g font-size="22" font-weight="700">${headline}</g>
<text x="18" y="${below}" font-size="12" fill-opacity=".75">${asText(line)}</text></g>`,
    ),
  );
}

function advert(icon = '', ...texts: string[]): string | undefined {
  const scene = pick(scenes, icon);
  const [line = '', button = ''] = texts.splice(-2);
  const headline = texts
    .map((text, row) => `<text x="148" y="${58 + row * 38}">${asText(text)}</text>`)
    .join('');
  const below = 48 + texts.length * 38;
  return withIcon(icon, (body) =>
    picture(
      295,
      390,
      `<defs>${shadow(5)}<linearGradient id="scene" x2=".4" y2="1"><stop stop-color="${scene.from}"/>
<stop offset="1" stop-color="${scene.to}"/></linearGradient></defs><path fill="url(#scene)" d="M0 0h295v390H0z"/>
<circle cx="148" cy="228" r="104" fill="#fff" fill-opacity=".28"/><circle cx="148" cy="228" r="78" fill="#fff" fill-opacity=".3"/>
<g filter="url(#shadow)">${place(body, 78, 156, 140)}</g>
<g fill="${scene.ink}" text-anchor="middle" font-family="PingFang SC, Noto Sans CJK SC, sans-serif">
<g font-size="30" font-weight="700">${headline}</g><text x="148" y="${below}" font-size="14" fill-opacity=".75">${asText(line)}</text>
<rect x="58" y="324" width="180" height="44" rx="22"/><text x="148" y="352" font-size="17" font-weight="600" style="fill:#fff">${asText(button)}</text></g>`,
    ),
  );
}

function badge(word = ''): string {
  const width = word.length * 10 + 8;
  return picture(
    width,
    15,
    `<rect width="${width}" height="15" rx="3" fill="#d0281a"/><text x="4" y="11.5" fill="#fff" font-size="10"
font-family="PingFang SC, Noto Sans CJK SC, sans-serif">${asText(word)}</text>`,
  );
}

const wayColours: Record<string, string> = { 微: '#0a8437', 支: '#1668dc', 余: '#d0281a', 友: '#a8641c' };

function way(mark = ''): string {
  return picture(
    26,
    26,
    `<rect width="26" height="26" rx="7" fill="${wayColours[mark] ?? '#5b5048'}"/><text x="13" y="17.8" fill="#fff"
font-size="13" font-weight="700" text-anchor="middle" font-family="PingFang SC, Noto Sans CJK SC, sans-serif">${asText(mark)}</text>`,
  );
}

const tabShapes: Record<string, string> = {
  home: '<path d="M4 11 12 4l8 7v8a1 1 0 0 1-1 1h-4v-6H9v6H5a1 1 0 0 1-1-1z"/>',
  sort:
    '<rect x="4" y="4" width="7" height="7" rx="2"/><rect x="13" y="4" width="7" height="7" rx="2"/>' +
    '<rect x="4" y="13" width="7" height="7" rx="2"/><rect x="13" y="13" width="7" height="7" rx="2"/>',
  video: '<rect x="3" y="5" width="18" height="14" rx="3"/><path d="m10 9 5 3-5 3z"/>',
  message:
    '<path d="M4 6a1 1 0 0 1 1-1h14a1 1 0 0 1 1 1v10a1 1 0 0 1-1 1h-7l-5 4v-4H5a1 1 0 0 1-1-1zM8 9h8M8 13h5"/>',
  cart: '<path d="M5 8h14l-1 11a1 1 0 0 1-1 1H7a1 1 0 0 1-1-1zM9 8a3 3 0 0 1 6 0"/>',
  personal: '<circle cx="12" cy="8" r="4"/><path d="M4 20c1-4 4-6 8-6s7 2 8 6"/>',
};

const tabPaints: Record<string, string> = {
  '': 'fill="none" stroke="#6f6a65"',
  on: 'fill="#fff0ec" stroke="#f0412c"',
  molta: 'fill="#e9f7f2" stroke="#1a8f6b"',
};

function tab(name = ''): string | undefined {
  const [key = '', state = ''] = name.split('-');
  if (!Object.hasOwn(tabShapes, key) || !Object.hasOwn(tabPaints, state)) return;
  const paint = tabPaints[state];
  const shape = `<g ${paint} stroke-width="1.7" stroke-linejoin="round" stroke-linecap="round">${tabShapes[key]}</g>`;
  return picture(24, 24, shape);
}

const logo = picture(
  100,
  100,
  `<defs><linearGradient id="red" x2="1" y2="1"><stop stop-color="#ff7a45"/><stop offset="1" stop-color="#f0412c"/>
</linearGradient></defs><rect width="100" height="100" rx="24" fill="url(#red)"/>
<path fill="#fff" d="M27 38h46l-4 36a6 6 0 0 1-6 5H37a6 6 0 0 1-6-5z"/>
<g fill="none" stroke-width="5" stroke-linecap="round"><path stroke="#fff" d="M38 38v-4a12 12 0 0 1 24 0v4"/>
<path stroke="#f0412c" d="M40 54a10.500 10.500 0 0 0 20 0"/></g>`,
);

function onTint(icon: string, content: string): string {
  const tint = pick(tints, icon);
  return picture(
    100,
    100,
    `<defs>${shadow(2)}<radialGradient id="tint"><stop stop-color="#fff" stop-opacity=".55"/>
<stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient></defs>
<path fill="${tint}" d="M0 0h100v100H0z"/><path fill="url(#tint)" d="M0 0h100v100H0z"/>${content}`,
  );
}
