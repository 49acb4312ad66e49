/** An icon of the shop, where its middle is and how large it is (in px of 360 × 640), and how it moves. */
type Part = [icon: string, x: number, y: number, size: number, motion?: keyof typeof motions, delay?: number];

interface Scene {
  /** Out of doors, or at a table. */
  place: 'field' | 'sea' | 'table';
  /** From the top of the picture to its horizon, and below it. */
  colours: [top: string, horizon: string, near: string, front: string];
  /**
   * Drawn in this order, so later parts cover earlier ones.
   */
  parts: Part[];
  /** Filmed with the phone on its side. */
  isWide?: true;
}

/** Every film is over after so many seconds, and begins again without a jump. */
export const seconds = 6;

/**
 * A full turn in radians. Motions get a time from 0 up to 1, so sines of whole turns end where
 * they began.
 */
const round = Math.PI * 2;

/** Where a part is after a share of the film, and how it is turned. */
const motions = {
  // Gives nothing, so the defaults in loadScene hold. Parts that name no motion use it too.
  rest: () => ({}),
  // Two swings in a film, about 4 degrees to either side.
  sway: (time: number) => ({ turn: Math.sin(time * round * 2) * 0.07 }),
  // Three hops of up to 26 px. The absolute value turns every half wave into a hop, and up is
  // negative on a canvas.
  hop: (time: number) => ({ y: -Math.abs(Math.sin(time * round * 1.5)) * 26 }),
  // Rises 70 px and comes down in the first half of the film; Math.max keeps it still in the
  // second.
  lift: (time: number) => ({ y: -Math.max(Math.sin(time * round), 0) * 70 }),
  // A lying figure of eight: one wave sideways while there are two up and down.
  drift: (time: number) => ({ x: Math.sin(time * round) * 46, y: Math.sin(time * round * 2) * 20 }),
  // Three puffs, each rising 90 px. The fade is 0 at both ends of a puff, which hides the leap
  // back down.
  steam: (time: number) => ({ y: -((time * 3) % 1) * 90, fade: Math.sin(((time * 3) % 1) * Math.PI) }),
  // Falls 700 px twice, turning once in each fall. A part at y 320 goes from -30 to 670, outside
  // the picture at both ends.
  fall: (time: number) => ({ y: ((time * 2) % 1) * 700 - 350, turn: time * round * 2 }),
  // From 260 px left of its place to 260 px right. The sailboat at x 180 goes from -80 to 440, and
  // being 100 wide it is out of sight when it leaps back.
  cross: (time: number) => ({ x: time * 520 - 260 }),
} satisfies Record<string, (time: number) => { x?: number; y?: number; turn?: number; fade?: number }>;

/** By the names of their files. */
export const scenes: Record<string, Scene> = {
  honey: {
    place: 'field',
    colours: ['#5f8fb0', '#ffdcae', '#7c9a45', '#2c4a20'],
    parts: [
      ['evergreen-tree', 40, 330, 110],
      ['evergreen-tree', 330, 320, 100],
      ['man-farmer-light', 180, 370, 190, 'sway'],
      ['honey-pot', 180, 500, 150, 'lift'],
      ['honeybee', 80, 240, 44, 'drift'],
      ['honeybee', 280, 300, 34, 'drift', 0.4],
      ['honeybee', 210, 190, 26, 'drift', 0.7],
      ['blossom', 50, 560, 70, 'sway'],
      ['blossom', 318, 580, 54, 'sway', 0.3],
    ],
  },
  strawberry: {
    place: 'field',
    colours: ['#2b3a67', '#f6b38a', '#5d8f4b', '#24451f'],
    parts: [
      ['woman-farmer-light', 110, 360, 170, 'sway'],
      ['strawberry', 240, 470, 150, 'lift'],
      ['strawberry', 70, 560, 80, 'hop', 0.2],
      ['strawberry', 180, 580, 70, 'hop', 0.5],
      ['herb', 300, 590, 80, 'sway'],
    ],
  },
  tea: {
    place: 'field',
    colours: ['#8fb9b0', '#eef2d8', '#6fa05a', '#2d5a33'],
    parts: [
      ['seedling', 70, 420, 110, 'sway'],
      ['seedling', 190, 400, 130, 'sway', 0.3],
      ['seedling', 306, 424, 110, 'sway', 0.6],
      ['leaf-fluttering-in-wind', 120, 240, 60, 'drift'],
      ['teacup-without-handle', 180, 540, 150, 'hop'],
    ],
  },
  boat: {
    place: 'sea',
    isWide: true,
    colours: ['#f2a65a', '#ffe1b5', '#3f7f97', '#17485c'],
    parts: [
      ['sailboat', 180, 318, 100, 'cross', 0.35],
      ['fish', 90, 385, 30, 'hop'],
      ['fish', 280, 390, 36, 'hop', 0.4],
      ['butterfly', 130, 235, 18, 'drift'],
    ],
  },
  noodles: {
    place: 'table',
    colours: ['#f6d7a7', '#e0a15f', '#8a4b2a', '#5c2f1b'],
    parts: [
      ['steaming-bowl', 180, 430, 230, 'rest'],
      ['chopsticks', 230, 310, 140, 'lift'],
      ['garlic', 60, 560, 70],
      ['hot-pepper', 310, 560, 70, 'sway'],
    ],
  },
  bread: {
    place: 'table',
    colours: ['#3b2a3f', '#b8744f', '#6b3f2a', '#3d2317'],
    parts: [
      ['baguette-bread', 110, 380, 150, 'sway'],
      ['croissant', 230, 430, 170, 'hop'],
      ['bread', 100, 540, 110, 'hop', 0.4],
      ['butter', 280, 570, 80],
    ],
  },
  stew: {
    place: 'table',
    colours: ['#fbe3d3', '#ec9c7c', '#7a2f22', '#4d1b14'],
    parts: [
      ['pot-of-food', 180, 440, 240, 'rest'],
      ['tomato', 70, 330, 80, 'lift'],
      ['carrot', 290, 320, 80, 'lift', 0.4],
      ['dashing-away', 180, 330, 40, 'steam'],
    ],
  },
  coffee: {
    place: 'table',
    colours: ['#d9e4e2', '#a8bdb6', '#5f4a3c', '#37291f'],
    parts: [
      ['teapot', 120, 300, 150, 'sway'],
      ['hot-beverage', 220, 470, 180, 'rest'],
      ['cookie', 80, 570, 80],
    ],
  },
  scarf: {
    place: 'table',
    colours: ['#e6ecf6', '#b4c5e4', '#8f6f5d', '#5d4436'],
    parts: [
      ['woman-light', 180, 300, 200, 'sway'],
      ['scarf', 180, 440, 200, 'sway', 0.1],
      ['snowflake', 60, 320, 34, 'fall'],
      ['snowflake', 300, 320, 26, 'fall', 0.3],
    ],
  },
  plant: {
    place: 'table',
    colours: ['#f3f1dc', '#cfdcae', '#a9744f', '#6e4630'],
    parts: [
      ['potted-plant', 180, 400, 260, 'sway'],
      ['droplet', 110, 240, 30, 'fall'],
      ['droplet', 240, 250, 24, 'fall', 0.25],
      ['gloves', 70, 570, 80],
    ],
  },
  rain: {
    place: 'field',
    colours: ['#5b6f86', '#c5cfd6', '#7a8f86', '#3c4d4a'],
    parts: [
      ['umbrella', 180, 300, 230, 'drift'],
      ['droplet', 50, 320, 26, 'fall'],
      ['droplet', 130, 320, 20, 'fall', 0.2],
      ['droplet', 310, 320, 24, 'fall', 0.35],
      ['frog', 270, 540, 90, 'hop'],
    ],
  },
  flowers: {
    place: 'table',
    colours: ['#fdeaf0', '#f3b7c9', '#b98a6a', '#7d563f'],
    parts: [
      ['bouquet', 180, 390, 270, 'sway'],
      ['butterfly', 90, 230, 50, 'drift'],
      ['scissors', 290, 570, 80, 'sway'],
      ['rose', 70, 560, 80],
    ],
  },
};

/**
 * The space in which all parts and backdrops are placed, also those of a wide scene.
 */
const width = 360;
const height = 640;
/** What a wide picture shows of the scene. */
const wide = { width: 640, height: 360, above: 200 };

/**
 * The size for the canvas; loadScene scales the scene to fit it.
 */
export const sizeOf = ({ isWide }: Scene) => (isWide ? wide : { width, height });

/** Loads the pictures of a scene from the mall. What it gives draws the scene as it is after so many seconds. */
export async function loadScene(files: string, scene: Scene) {
  // An icon that stands in a scene several times, like the honeybee, is loaded once.
  const names = [...new Set(scene.parts.map(([icon]) => icon))];
  // One picture that fails to load rejects the whole scene, so no film is made with a gap in it.
  const pictures = new Map(
    await Promise.all(names.map(async (name) => [name, await load(files, name)] as const)),
  );
  return (context: CanvasRenderingContext2D, now: number): void => {
    // Paired with the last restore, so that the scaling of one frame doesn't add to the next.
    context.save();
    if (scene.isWide) {
      // Enlarges 360 px to 640, by about 1.78. The shift comes after it and so counts in px of the
      // scene: what shows is the band from y 200 to about 402.
      context.scale(wide.width / width, wide.width / width);
      context.translate(0, -wide.above);
    }
    drawPlace(context, scene);
    for (const [icon, x, y, size, motion = 'rest', delay = 0] of scene.parts) {
      // The share of the film, moved on by the delay and wrapped round. At 4.5 seconds with a
      // delay of 0.4 it is 0.75 + 0.4 = 1.15, so 0.15.
      const time = (now / seconds + delay) % 1;
      // Each motion gives only the fields it changes. The cast lets the others be read as missing,
      // so that their defaults apply.
      const { x: right = 0, y: down = 0, turn = 0, fade = 1 } = motions[motion](time) as Moved;
      const picture = pictures.get(icon);
      if (!picture) continue;
      context.save();
      context.globalAlpha = fade;
      // Moves the origin to the middle of the part first, so that the turn is about its own middle
      // and not about the corner of the scene.
      context.translate(x + right, y + down);
      context.rotate(turn);
      context.drawImage(picture, -size / 2, -size / 2, size, size);
      context.restore();
    }
    context.restore();
  };
}

interface Moved {
  x?: number;
  y?: number;
  turn?: number;
  fade?: number;
}

/**
 * Paints the whole picture anew, covering the last frame, so it has to come before the parts.
 */
function drawPlace(
  context: CanvasRenderingContext2D,
  { place, colours: [top, horizon, near, front] }: Scene,
) {
  // Only sets the paint; the caller then chooses the shape to fill with it.
  const fill = (from: number, to: number, upper: string, lower: string) => {
    const paint = context.createLinearGradient(0, from, 0, to);
    paint.addColorStop(0, upper);
    paint.addColorStop(1, lower);
    context.fillStyle = paint;
  };
  fill(0, 400, top, horizon);
  context.fillRect(0, 0, width, height);
  // Out of doors there are a pale sun and a range of hills, which let the sky shine through.
  if (place !== 'table') {
    context.fillStyle = '#fff8e2';
    context.globalAlpha = 0.85;
    context.beginPath();
    context.arc(262, 235, 26, 0, round);
    context.fill();
    context.globalAlpha = 0.4;
    context.fillStyle = near;
    context.fill(new Path2D('M0 360l80-100 60 60 70-110 80 110 70-60v200H0z'));
    // Without this the ground would be painted as thinly as the hills.
    context.globalAlpha = 1;
  }
  // The ground covers the lower end of the sky: from y 480 for a table, 350 for the sea, and along
  // a curve for a field. The shapes reach below the picture, so no strip of sky is left at its
  // foot.
  fill(place === 'table' ? 470 : 380, height, near, front);
  context.fill(
    new Path2D(
      place === 'field' ? 'M0 400c90-40 250-40 360-8v250H0z' : `M0 ${place === 'sea' ? 350 : 480}h360v300H0z`,
    ),
  );
}

async function load(files: string, name: string): Promise<HTMLImageElement> {
  const picture = new Image(256, 256);
  // Has to be set before src. A picture from another origin loaded without it would taint the
  // canvas, and its contents could then not be read for a cover.
  picture.crossOrigin = 'anonymous';
  picture.src = `${files}/icons/${name}.svg`;
  await picture.decode();
  return picture;
}
