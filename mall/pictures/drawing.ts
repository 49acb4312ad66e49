/*
 * Builds pieces of SVG as strings for the modules that draw whole pictures. `withIcon` looks up an
 * icon's body and hands it to a callback, which can set it with `place` and wrap the result with
 * `picture`. The icon set is loaded at the first call and shared from then on.
 */
import { createRequire } from 'node:module';

interface Scene {
  from: string;
  to: string;
  ink: string;
}

export const scenes: Scene[] = [
  { from: '#ffdccb', to: '#ff9b7a', ink: '#7c1d0c' },
  { from: '#dff0d4', to: '#a3d08c', ink: '#234a17' },
  { from: '#ffe9c2', to: '#f7bd62', ink: '#6b3f05' },
  { from: '#dbe8fb', to: '#9bbdf0', ink: '#173a72' },
  { from: '#fbdce7', to: '#f297b8', ink: '#76163c' },
];

export function picture(width: number, height: number, content: string): string {
  const size = `width="${width * 4}" height="${height * 4}" viewBox="0 0 ${width} ${height}"`;
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${content}</svg>`;
}

export const shadow = (depth: number) =>
  `<filter id="shadow" x="-20%" y="-20%" width="140%" height="150%"><feDropShadow dx="0" dy="${depth * 1.5}"
stdDeviation="${depth}" flood-color="#50280a" flood-opacity=".2"/></filter>`;

/**
 * Icons are drawn on a grid of 32, so a `size` of 144 scales by 4.5.
 */
export const place = (body: string, x: number, y: number, size: number) =>
  `<g transform="translate(${x} ${y}) scale(${size / 32})">${body}</g>`;

let icons: Record<string, { body: string }> | undefined;

export function withIcon(icon: string | undefined, draw: (body: string) => string): string | undefined {
  icons ??= createRequire(import.meta.url)('@iconify-json/fluent-emoji-flat/icons.json')
    .icons as typeof icons;
  // Names can come from a picture's path, and one like "constructor" must not find what objects
  // inherit.
  const found = icon && icons && Object.hasOwn(icons, icon) ? icons[icon] : undefined;
  return found && draw(found.body);
}

/** The same icon always gets the same surroundings. */
export function pick<T>(choices: T[], icon: string): T {
  // For "ab" this gives 97, then 97 * 31 + 98 = 3105, which among five choices picks the first.
  let sum = 0;
  for (const letter of icon) sum = (sum * 31 + letter.charCodeAt(0)) % 9973;
  return choices[sum % choices.length] as T;
}

/**
 * Quotes stay as they are, so the result belongs between tags and not in an attribute.
 */
export const asText = (text: string) => text.replace(/[&<>]/g, (letter) => `&#${letter.charCodeAt(0)};`);

const characters: Record<string, string> = { amp: '&', lt: '<', gt: '>', nbsp: '\u00a0' };

/** A name as its owner has typed it, for a picture. The mall keeps it escaped. */
export const typed = (name: string) =>
  name.replace(/&(amp|lt|gt|nbsp);/g, (_, reference) => characters[reference] ?? '');
