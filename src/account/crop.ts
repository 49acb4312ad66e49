/** How a picture lies below the square frame that cuts it. Lengths are parts of the frame's side, from its centre. */
export interface Placing {
  x: number;
  y: number;
  /** 1: its shorter side fills the frame. */
  zoom: number;
  /** Quarter turns to the right. */
  turns: number;
}

export interface Size {
  width: number;
  height: number;
}

export const centred: Placing = { x: 0, y: 0, zoom: 1, turns: 0 };

const mostZoom = 6;
const between = (least: number, value: number, most: number) => Math.max(least, Math.min(value, most));

/** The picture's sides as they are drawn, before it is turned. */
export function drawnSize({ width, height }: Size, { zoom }: Placing): Size {
  const unit = zoom / Math.min(width, height);
  return { width: width * unit, height: height * unit };
}

/** The nearest placing that leaves no part of the frame empty. */
export function covering(placing: Placing, picture: Size): Placing {
  const zoom = between(1, placing.zoom, mostZoom);
  const { width, height } = drawnSize(picture, { ...placing, zoom });
  const [across, down] = placing.turns % 2 ? [height, width] : [width, height];
  const within = (offset: number, side: number) => between((1 - side) / 2, offset, (side - 1) / 2);
  return { ...placing, zoom, x: within(placing.x, across), y: within(placing.y, down) };
}

/** Makes the picture larger or smaller around a point, which stays where it is. */
export function zoomed(placing: Placing, factor: number, at: { x: number; y: number }): Placing {
  const zoom = between(1, placing.zoom * factor, mostZoom);
  const real = zoom / placing.zoom;
  return { ...placing, zoom, x: at.x + (placing.x - at.x) * real, y: at.y + (placing.y - at.y) * real };
}

/** A quarter turn to the right around the frame's centre. */
export const turned = (placing: Placing): Placing => ({
  ...placing,
  turns: (placing.turns + 1) % 4,
  x: -placing.y,
  y: placing.x,
});
