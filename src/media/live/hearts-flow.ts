/** A heart on its way up. */
interface Heart {
  x: number;
  y: number;
  /** Where its way begins, and how far it has come. */
  by: number;
  pos: number;
  /** How fast and how far it sways, and how slowly it rises. */
  _osp: number;
  osp: number;
  vsp: number;
  size: number;
  colour: string;
  alpha: number;
}

export interface HeartsFlowOptions {
  /** A canvas, or anything that can be drawn on alike. */
  canvas: Pick<HTMLCanvasElement, 'width' | 'height'> & {
    getContext(kind: '2d'): CanvasRenderingContext2D | null;
  };
  /** How many hearts rise at once. */
  amount: number;
  w: number;
  h: number;
}

const colours = ['255,137,164', '239,121,138', '255,77,128', '249,42,130', '242,32,121', '236,53,131'];

/** A whole number from `a` to `b`. */
const drawn = (a: number, b: number) => Math.floor(Math.random() * (b + 1 - a) + a);

/** Bursts of small hearts that rise from the lower right of a canvas, sway and fade. No page of this client uses them. */
export class HeartsFlow {
  hearts: Heart[] = [];
  animating = false;
  private readonly context: CanvasRenderingContext2D | null;
  private frame: number | undefined;

  constructor(private readonly options: HeartsFlowOptions) {
    const { canvas, w, h } = options;
    canvas.width = w;
    canvas.height = h;
    this.context = canvas.getContext('2d');
    this.addBurst();
  }

  /** Adds a burst to those in flight. The first one takes the one along that was there from the start. */
  startAnimation(): void {
    this.addBurst();
    if (this.animating) return;
    this.animating = true;
    this.step();
  }

  stopAnimation(): void {
    this.animating = false;
    if (this.frame !== undefined) cancelAnimationFrame(this.frame);
    this.frame = undefined;
  }

  private addBurst(): void {
    const { amount, w, h } = this.options;
    for (let i = 0; i < amount; i += 1) {
      const size = drawn(10, 14);
      this.hearts.push({
        x: 0.9 * w,
        y: 0.8 * h,
        by: h,
        pos: h,
        _osp: drawn(200, 399) / 100,
        osp: 1.1,
        // The later ones of a burst rise more slowly.
        vsp: drawn(size, size + Math.max(2 * i - 1, 0)) / 1000,
        size,
        colour: colours[drawn(0, colours.length - 1)] ?? '',
        alpha: 1,
      });
    }
  }

  private step(): void {
    const { w, h } = this.options;
    this.context?.clearRect(0, 0, w, h);
    for (const heart of this.hearts) {
      this.paint(heart);
      move(heart, h);
    }
    this.hearts = this.hearts.filter(({ y }) => y > 0);
    this.frame = undefined;
    if (this.hearts.length) this.frame = requestAnimationFrame(() => this.step());
    else this.animating = false;
  }

  private paint({ x, y, size: s, colour, alpha }: Heart): void {
    const { context } = this;
    if (!context) return;
    const [top, bottom] = [y - s / 3, y + s / 2];
    context.globalCompositeOperation = 'lighter';
    context.fillStyle = `rgba(${colour},${alpha})`;
    context.strokeStyle = context.fillStyle;
    context.beginPath();
    for (const side of [-1, 1]) {
      context.moveTo(x, bottom);
      context.bezierCurveTo(x + (side * s) / 1.4, y + s / 4, x + (side * s) / 1.3, y - s / 1.3, x, top);
    }
    context.fill();
    context.stroke();
  }
}

function move(heart: Heart, h: number): void {
  heart.pos -= 0.05;
  const risen = heart.pos - heart.by;
  heart.x += (Math.sin(heart.pos * heart._osp) * risen) / heart.osp;
  heart.y = heart.pos + (risen / heart.vsp) * 1.6;
  heart.alpha = Math.round((heart.y / h) * 10) / 10;
}

export const init_heartsFlow = (
  canvas: HeartsFlowOptions['canvas'],
  amount: number,
  w: number,
  h: number,
): HeartsFlow => new HeartsFlow({ canvas, amount, w, h });
