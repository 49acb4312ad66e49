/** A place in a web view's history. */
export interface Step {
  address: string;
  /** The page that led here, as the document here tells it. */
  referrer: string;
  /** What the page keeps with this place by `history.pushState`. */
  state: unknown;
  /** Places with the same number are one document. */
  document: number;
  /** How far down the page was when it was left. */
  scrolled: number;
}

/**
 * The history of one web view. A browser tab has one history for all its frames, in which going back in one web
 * view may move another; so every web view keeps its own, and going back loads the address from here.
 */
export class Trail {
  private steps: Step[] = [];
  private place = -1;
  private destination?: number;

  get length(): number {
    return this.steps.length;
  }

  get current(): Step | undefined {
    return this.steps[this.place];
  }

  /** The place that lies so many steps ahead, or behind when below zero. */
  at(distance: number): Step | undefined {
    return this.steps[this.place + distance];
  }

  /** The next document or fragment that replaces the current one is the one at this distance. */
  headFor(distance: number): void {
    this.destination = this.place + distance;
  }

  /** The page has gone elsewhere before it was back. */
  forgetDestination(): void {
    this.destination = undefined;
  }

  /** Notes what the web view has come to: a new place, another page in the same place, or the one it headed for. */
  arrive(how: NavigationType, here: Omit<Step, 'scrolled'>): { step: Step; returned: boolean } {
    const destination = this.destination ?? -1;
    const known = how === 'push' ? undefined : this.steps[destination];
    if (known) {
      this.destination = undefined;
      this.place = destination;
      known.address = here.address;
      known.document = here.document;
      return { step: known, returned: true };
    }
    const step = { ...here, scrolled: 0 };
    if (how === 'push' || this.place < 0) this.place += 1;
    if (how === 'push') this.steps.length = this.place;
    this.steps[this.place] = step;
    return { step, returned: false };
  }

  /** Moves within one document, which needs no loading. */
  move(distance: number): void {
    this.place += distance;
  }
}
