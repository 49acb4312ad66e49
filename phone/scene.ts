/** How large the phone's camera films, in px. */
export const width = 360;
export const height = 640;

/** The scene is drawn for a taller screen, and stands on the picture's lower edge. */
const scale = width / 375;
/**
 * A name that is drawn must be listed here, as `put` silently passes over one that wasn't loaded.
 */
const icons = ['woman-light', 'honey-pot', 'pancakes', 'potted-plant', 'chestnut', 'teapot', 'mushroom'];

/**
 * In the units of the scene, 375 wide and 812 high, not in px of the picture.
 */
const paths = {
  hills: new Path2D('m196 216 42-48 34 32 40-58 42 52v74H196z'),
  frame: new Path2D('M196 52h158v216H196zM275 52v216M196 158h158'),
  coat: new Path2D('M100 540c-6-92 34-124 88-134h62c54 10 94 42 88 134z'),
  neck: new Path2D('M199 380h40v26c0 26-40 26-40 0z'),
  apron: new Path2D('M168 540v-78l12-54h11l7 44h42l7-44h11l12 54v78z'),
};

/** Loads a shop's kitchen, which stands for what the camera sees where there is none. `files`: the mall's pictures. */
export async function loadScene(files: string) {
  // One picture that fails to load makes the whole scene fail.
  const pictures = new Map(
    await Promise.all(icons.map(async (name) => [name, await load(files, name)] as const)),
  );

  /** Draws what is seen after so many seconds. The camera on the back sees the goods. */
  return (context: CanvasRenderingContext2D, seconds: number, camera: 'front' | 'back' = 'front'): void => {
    const put = (name: string, x: number, y: number, size: number) => {
      const picture = pictures.get(name);
      if (picture) context.drawImage(picture, x, y, size, size);
    };
    context.save();
    // The scale is 360 / 375 = 0.96, so the scene is 779.52 px high and begins at 640 − 779.52 =
    // −139.52: its top is cut off and its lower edge meets the picture's.
    context.setTransform(scale, 0, 0, scale, 0, height - 812 * scale);
    drawRoom(context);
    put('honey-pot', 6, 295, 48);
    put('potted-plant', 54, 287, 56);
    if (camera === 'front') {
      // Up to 5 units to either side, once in about 5.7 seconds.
      const sway = Math.sin(seconds * 1.1) * 5;
      context.translate(sway, Math.sin(seconds * 2.2) * 2);
      // Painted from back to front: the apron covers the coat, and the head comes last.
      for (const [name, colour] of [
        ['coat', '#2f6b5a'],
        ['neck', '#f4c6ad'],
        ['apron', '#f2dfc6'],
      ] as const) {
        context.fillStyle = colour;
        context.fill(paths[name]);
      }
      put('woman-light', 148, 258, 142);
      context.translate(-sway, 0);
    }
    // Painted after the figure, to hide the coat below 508.
    context.fillStyle = '#6d3f28';
    context.fillRect(0, 508, 375, 304);
    // The negative half of the wave is cut to 0, so the jar rests for half of each cycle and rises
    // by up to 34 in the other.
    const lift = Math.max(Math.sin(seconds * 0.9), 0) * 34;
    const size = camera === 'front' ? 116 : 190;
    // Centred on 219 with its foot at 540: at rest the front camera puts 116 units at 161, 424,
    // the back one 190 units at 124, 350.
    put('honey-pot', 219 - size / 2, 540 - size - lift, size);
    put('pancakes', 291, 494, 78);
    for (const [place, name] of ['chestnut', 'teapot', 'mushroom'].entries())
      put(name, 40 + place * 108, 590, 84);
    context.restore();
  };
}

/**
 * Expects the scene's transform to be set already. The hills go over the bright pane and under the
 * frame.
 */
function drawRoom(context: CanvasRenderingContext2D): void {
  const wall = context.createLinearGradient(0, 0, 0, 812);
  wall.addColorStop(0, '#e9bd8c');
  wall.addColorStop(0.6, '#c98a56');
  context.fillStyle = wall;
  context.fillRect(0, 0, 375, 812);
  context.fillStyle = '#ffd09a';
  context.fillRect(196, 52, 158, 216);
  context.fillStyle = '#c99a86';
  context.fill(paths.hills);
  context.strokeStyle = '#7a4a30';
  context.lineWidth = 8;
  context.stroke(paths.frame);
  context.fillStyle = '#7a4a30';
  context.fillRect(184, 268, 182, 10);
  context.fillRect(0, 340, 108, 8);
}

async function load(files: string, name: string): Promise<HTMLImageElement> {
  const picture = new Image(128, 128);
  // Must come before `src`, or a picture from another origin would taint the canvas and keep it
  // from being captured.
  picture.crossOrigin = 'anonymous';
  picture.src = `${files}/icons/${name}.svg`;
  // Waits until the picture can be drawn, and rejects if it can't be loaded.
  await picture.decode();
  return picture;
}
