/*
 * Turns a size, an icon and two texts into SVG source, or nothing when the size cannot be read.
 * The icon chooses both the art and the scene with its colours. Without a headline the art stands
 * alone in the middle; with one it moves aside and `words` lays out the texts, partly within fixed
 * bounds so that they stay legible.
 */
import { asText, pick, picture, place, scenes, shadow, withIcon } from './drawing';

/**
 * A picture of the page builder in any size: `/tiles/<width>x<height>/<icon>/<headline>/<line>.svg`. A "·" breaks the
 * headline; both texts may be empty.
 */
export function drawTile(size = '', icon = '', headline = '', line = ''): string | undefined {
  // A size that doesn't match leaves both at 0, which ends the drawing on the next line. `300x100`
  // gives NaN for the whole match, skipped here, then 300 and 100.
  const [, width = 0, height = 0] = (/^(\d{2,3})x(\d{2,3})$/.exec(size) ?? []).map(Number);
  if (!width) return;
  const scene = pick(scenes, icon);
  const isWide = width > height * 1.5;
  const art = (body: string) => {
    if (!headline) return place(body, (width - height * 0.84) / 2, height * 0.08, height * 0.84);
    // At 300x100 the art is 88 wide, at x 202 and y 6. At 200x200 it is 120, at x 68 and y 72.8:
    // low on the right, as the texts are at the top.
    const side = isWide ? Math.min(height * 0.88, width * 0.42) : Math.min(width, height) * 0.6;
    const x = width - side - (isWide ? height * 0.1 : width * 0.06);
    return place(body, x, isWide ? (height - side) / 2 : height - side * 1.06, side);
  };
  const texts = headline && words({ width, height, isWide, ink: scene.ink, headline, line });
  return withIcon(icon, (body) =>
    picture(
      width,
      height,
      `<defs>${shadow(Math.min(4, height / 30))}<linearGradient id="scene" x2="1" y2=".6"><stop stop-color="${scene.from}"/>
<stop offset="1" stop-color="${scene.to}"/></linearGradient></defs><path fill="url(#scene)" d="M0 0h${width}v${height}H0z"/>
<circle cx="${width * 0.86}" cy="${height * 0.5}" r="${height * 0.62}" fill="#fff" fill-opacity=".18"/>
<g filter="url(#shadow)">${art(body)}</g>${texts}`,
    ),
  );
}

interface Words {
  width: number;
  height: number;
  isWide: boolean;
  ink: string;
  headline: string;
  line: string;
}

/** The texts, in the middle of a wide picture and at the top of the others; a large one invites to a tap. */
function words({ width, height, isWide, ink, headline, line }: Words): string {
  const size = Math.max(13.5, Math.min(28, height * 0.17, width * 0.11));
  const small = Math.max(10, size * 0.52);
  const rows = headline.split('·');
  const invites = isWide && height > 130;
  // Needed to centre the block: at 300x100 two rows of size 17 and a line of size 10 make 42.16 +
  // 16 = 58.16, so it starts at 20.92.
  const tall = rows.length * size * 1.24 + (line ? small * 1.6 : 0) + (invites ? 32 : 0);
  const x = Math.max(10, width * 0.05);
  const top = isWide ? (height - tall) / 2 : height * 0.07;
  const titles = rows.map((row, place) => {
    // An SVG text stands on its `y`, so the first row needs a full `size` below the top.
    const y = top + size * (1 + place * 1.24);
    return `<text x="${x}" y="${y}" font-size="${size}" font-weight="700">${asText(row)}</text>`;
  });
  const below = top + rows.length * size * 1.24 + small * 1.1;
  const about = `<text x="${x}" y="${below}" font-size="${small}" fill-opacity=".75">${asText(line)}</text>`;
  const button = `<rect x="${x}" y="${below + 9}" width="58" height="24" rx="12" fill="#f0412c"/>
<text x="${x + 11}" y="${below + 25}" fill="#fff" font-size="12" font-weight="600">去看看</text>`;
  return `<g fill="${ink}" font-family="PingFang SC, Noto Sans CJK SC, sans-serif">${titles.join('')}${about}${invites ? button : ''}</g>`;
}
