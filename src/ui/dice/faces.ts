const die =
  '<rect width="32" height="32" rx="7" fill="#e4cfb4"/><rect width="32" height="29" rx="7" fill="#fffdf8"/>';

/** The pips of each face. One and four are red. */
const pips = [
  '<circle cx="16" cy="14.5" r="5.5" fill="#d0281a" stroke="none"/>',
  '<path d="M10 9h0M22 20h0"/>',
  '<path d="M8 7h0M16 14.5h0M24 22h0"/>',
  '<path d="M10 8.5h0M22 8.5h0M10 20.5h0M22 20.5h0" stroke="#d0281a" stroke-width="6.4"/>',
  '<path d="M8.5 7.5h0M23.5 7.5h0M16 14.5h0M8.5 21.5h0M23.5 21.5h0"/>',
  '<path d="M10 7h0M22 7h0M10 14.5h0M22 14.5h0M10 22h0M22 22h0"/>',
];

/** The address of a face's picture, 1 to 6, which the canvas draws as well as the page. */
export function facePicture(face: number): string {
  const drawing =
    '<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" viewBox="0 0 32 32">' +
    `${die}<g stroke="#33221c" stroke-width="5.6" stroke-linecap="round">${pips[face - 1]}</g></svg>`;
  return `data:image/svg+xml,${encodeURIComponent(drawing)}`;
}
