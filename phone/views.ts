import { computed, effect, signal } from '@preact/signals';
import type { WebView } from '../src/platform/runtime';
import { Failure, type PageWindow, packageFolder } from './device';
import { closeDialogsOf } from './dialogs';
import {
  countFramedSteps,
  forgetFramedSteps,
  framedSteps,
  noteFramedPage,
  noteOwnStep,
  takeBackFramedSteps,
} from './framed';
import { type Step, Trail } from './trail';
import { define } from './world';

/** How long a web view takes to come and to go, in ms. */
export const motion = 300;

type ActionHandler = (name: string, argument: unknown) => void;

/** A document in a web view, and what it has asked the phone to call. */
export class Page {
  onBackButton?: () => void;
  onShow?: () => void;
  onPush?: (payload: unknown, how: 'click' | 'receive') => void;
  /** A frame's window stays when another document comes, so a page is known by its document. */
  readonly document: Document;
  private handler?: ActionHandler;

  constructor(
    readonly window: PageWindow,
    private readonly actions: [name: string, argument: unknown][],
  ) {
    this.document = window.document;
  }

  /** Takes the actions that have come since the page was asked for, then every further one. */
  onAction(handler: ActionHandler): void {
    this.handler = handler;
    for (const action of this.actions.splice(0)) this.act(...action);
  }

  act(name: string, argument: unknown): void {
    if (!this.handler) this.actions.push([name, argument]);
    else this.call(this.handler, name, argument);
  }

  /** Calls a function of the page in the page's own time, or never when the page has gone by then. */
  call<T extends unknown[]>(handler: (...values: T) => void, ...values: T): void {
    const window = this.document.defaultView;
    if (!window) return;
    const copies = values.map((value) => window.structuredClone(value)) as T;
    window.setTimeout(() => handler(...copies));
  }
}

/** All web views, the front one last. */
export const views = signal<AppView[]>([]);
export const front = computed(() => views.value.findLast((view) => view.isShown));
/** The element that holds the web views. They must never leave it: a frame that moves loads anew. */
export const stage = document.createElement('div');
stage.className = 'views';

effect(() => {
  for (const [place, view] of views.value.entries()) {
    for (const part of view.parts) {
      part.style.zIndex = String(place);
      part.classList.toggle('shown', view.isShown);
    }
    view.frame.classList.toggle('front', view === front.value);
  }
});

let documents = 0;

export class AppView implements WebView {
  readonly frame = document.createElement('iframe');
  /** The session storage of its pages, which a phone keeps for each web view alone. */
  readonly storage = new Map<string, string>();
  page?: Page;
  isShown = false;
  /** A live picture that fills the page. */
  private picture?: HTMLElement;
  /** The transparent web views over its page. */
  private laid: AppView[] = [];
  private readonly trail = new Trail();
  /** The document that the web view is on its way to, with the actions meant for it. */
  private coming?: { address: string; how: NavigationType; actions: [string, unknown][] };
  private isClosed = false;

  constructor(
    readonly key: string,
    readonly below?: AppView,
  ) {
    this.frame.dataset.key = key;
    this.frame.title = key;
    this.frame.referrerPolicy = 'no-referrer';
    this.frame.addEventListener('load', () => this.noteForeignPage());
    stage.append(this.frame);
    if (!below) views.value = [this, ...views.value];
  }

  /** What is drawn of it, from below. */
  get parts(): HTMLElement[] {
    return this.picture ? [this.frame, this.picture] : [this.frame];
  }

  /** Lays a transparent web view over the page. */
  lay(address: string, key: string): AppView {
    const view = this.laid.find((other) => other.key === key) ?? new AppView(key, this);
    if (!this.laid.includes(view)) {
      view.frame.classList.add('laid');
      view.isShown = this.isShown;
      this.laid.push(view);
      views.value = views.value.flatMap((other) => (other === this ? [this, ...this.laid] : [other]));
    }
    view.load(address);
    return view;
  }

  /** Shows a live picture over the page, below what is laid over it. */
  fill(picture: HTMLElement): void {
    this.picture?.remove();
    this.picture = picture;
    stage.append(picture);
    refresh();
  }

  /** Ends what belonged to a page that is no longer there. */
  private clear(): void {
    for (const view of this.laid.splice(0)) view.end();
    this.picture?.remove();
    this.picture = undefined;
  }

  get location(): string {
    return this.coming?.address ?? this.trail.current?.address ?? '';
  }

  get isLoading(): boolean {
    return Boolean(this.coming);
  }

  get hasPast(): boolean {
    return this.framedSteps > 0 || Boolean(this.trail.at(-1));
  }

  private get framedSteps(): number {
    countFramedSteps(front.value ?? this);
    return framedSteps(this);
  }

  /** Tells its page that it has come to the front. One that is just leaving for another has no need to know. */
  tellShown(): void {
    if (this.page?.onShow && !this.isLoading) this.page.call(this.page.onShow);
  }

  async address(): Promise<string> {
    if (this.isClosed) throw new Failure(-1, `The web view ${this.key} is closed`);
    return this.location;
  }

  load(address: string): void {
    const { href, protocol } = new URL(address, packageFolder);
    if (!/^https?:$/.test(protocol)) throw new Failure(-1, `A web view cannot load ${address}`);
    this.trail.forgetDestination();
    this.coming = { address: href, how: 'push', actions: [] };
    this.frame.src = href;
    refresh();
  }

  show(how: 'fade' | 'slide'): void {
    const all = [this, ...this.laid];
    if (this.isClosed || all.some((view) => view === front.value)) return;
    countFramedSteps(front.value ?? this);
    for (const view of all) view.isShown = true;
    views.value = [...views.value.filter((view) => !all.includes(view)), ...all];
    for (const part of all.flatMap(({ parts }) => parts)) {
      part.animate(how === 'fade' ? { opacity: [0, 1] } : { translate: ['100%', '0'] }, {
        duration: motion,
        easing: 'ease-out',
      });
    }
  }

  close(): void {
    if (this.isClosed) return;
    this.slideOut();
    // In this order: else its page would think that somebody has come back to it.
    this.leave();
    for (const view of this.laid) view.close();
    setTimeout(() => {
      this.clear();
      this.frame.remove();
    }, motion);
  }

  /** Closes it at once, with the whole app. */
  end(): void {
    this.leave();
    this.clear();
    this.frame.remove();
  }

  private leave(): void {
    countFramedSteps(front.value ?? this);
    forgetFramedSteps(this);
    this.isClosed = true;
    this.isShown = false;
    // Another web view may take the key while this one is still on its way out.
    delete this.frame.dataset.key;
    this.frame.className = '';
    views.value = views.value.filter((view) => view !== this);
  }

  private slideOut(): void {
    if (!this.isShown) return;
    for (const part of this.parts) {
      part.animate(
        { translate: ['0', '100%'], visibility: ['visible', 'visible'] },
        { duration: motion, easing: 'ease-in' },
      );
    }
  }

  async canGoBack(): Promise<boolean> {
    return this.hasPast;
  }

  goBack(): void {
    this.go(-1);
  }

  run(name: string, argument?: unknown): void {
    if (this.coming) this.coming.actions.push([name, argument]);
    else this.page?.act(name, argument);
  }

  /** Moves in the web view's own history, as `history.go` does in a browser's. */
  go(distance: number): void {
    const framed = distance < 0 ? this.framedSteps : 0;
    if (distance < 0 && framed >= -distance) takeBackFramedSteps(this, -distance);
    else this.goTo(distance + framed);
  }

  private goTo(distance: number): void {
    const step = this.trail.at(distance);
    if (!step || this.isClosed) return;
    if (this.page && step.document === this.trail.current?.document)
      return this.moveWithin(this.page, distance, step);
    this.trail.headFor(distance);
    this.coming = { address: step.address, how: 'replace', actions: [] };
    this.frame.contentWindow?.location.replace(step.address);
    refresh();
  }

  private moveWithin({ window }: Page, distance: number, step: Step): void {
    const before = window.location.href;
    this.trail.move(distance);
    window.history.replaceState(step.state, '', step.address);
    window.dispatchEvent(new window.PopStateEvent('popstate', { state: step.state }));
    if (before.replace(/.*#|.*/, '') === step.address.replace(/.*#|.*/, '')) return;
    window.dispatchEvent(new window.HashChangeEvent('hashchange', { oldURL: before, newURL: step.address }));
  }

  /** A page of ours begins here; nothing of it has run yet. */
  begin(window: PageWindow): Page {
    const page = new Page(window, this.coming?.actions ?? []);
    this.page = page;
    this.coming = undefined;
    documents += 1;
    const how = window.navigation.activation?.navigationType ?? 'replace';
    if (how === 'push') noteOwnStep();
    else countFramedSteps(front.value ?? this);
    forgetFramedSteps(this);
    const { step, returned } = this.trail.arrive(how, {
      address: window.location.href,
      referrer: window.document.referrer,
      state: null,
      document: documents,
    });
    if (returned) this.restore(page, step);
    this.keepHistory(page);
    window.addEventListener('pagehide', () => {
      const { current } = this.trail;
      if (current) current.scrolled = window.scrollY;
      closeDialogsOf(page);
      if (page === this.page) this.clear();
    });
    refresh();
    return page;
  }

  /** A page that the web view returns to has the address, the state and the place that it was left with. */
  private restore({ window, document }: Page, step: Step): void {
    define(document, { referrer: step.referrer });
    define(window.performance, { navigation: { type: window.PerformanceNavigation.TYPE_BACK_FORWARD } });
    window.history.replaceState(step.state, '');
    const deadline = Date.now() + 3000;
    const scroll = () => {
      const { scrollHeight, clientHeight } = document.documentElement;
      if (scrollHeight - clientHeight >= step.scrolled) document.defaultView?.scrollTo(0, step.scrolled);
      else if (Date.now() < deadline) document.defaultView?.requestAnimationFrame(scroll);
    };
    if (step.scrolled) document.addEventListener('DOMContentLoaded', scroll);
  }

  private keepHistory(page: Page): void {
    const { window } = page;
    const { navigation, history } = window;
    navigation.addEventListener('navigate', ({ destination, downloadRequest, navigationType: how }) => {
      const isPage =
        /^https?:/.test(destination.url) && !destination.sameDocument && downloadRequest === null;
      if (!isPage) return;
      if (destination.url === this.coming?.address) {
        this.coming.how = how;
        return;
      }
      this.trail.forgetDestination();
      this.coming = { address: destination.url, how, actions: [] };
    });
    navigation.addEventListener('currententrychange', ({ navigationType: how }) => {
      if (how) this.noteStepWithin(page, how);
    });
    define(history, {
      go: (distance = 0) =>
        distance ? window.setTimeout(() => this.go(distance)) : window.location.reload(),
      back: () => history.go(-1),
      forward: () => history.go(1),
    });
    Object.defineProperty(history, 'length', { get: () => this.trail.length + this.framedSteps });
    // The load event of a frame does not bubble, but it can be caught on its way down.
    window.document.addEventListener(
      'load',
      ({ target }) => target instanceof window.HTMLIFrameElement && noteFramedPage(),
      true,
    );
  }

  /** Notes a new fragment, or an address or state that the page has set itself. */
  private noteStepWithin(page: Page, how: NavigationType): void {
    const { current } = this.trail;
    if (!current) return;
    if (how === 'push') noteOwnStep();
    const here = { address: page.window.location.href, state: page.window.history.state };
    // What the web view was on its way to may turn out to be in this very document.
    const arrived = here.address === this.coming?.address ? this.coming : undefined;
    if (how === 'push' || arrived) this.trail.arrive(how, { ...current, ...here });
    else Object.assign(current, here);
    if (arrived) this.coming = undefined;
    for (const action of arrived?.actions ?? []) page.act(...action);
    refresh();
  }

  /** Notes that the frame has come to a page that knows nothing of the phone, such as one of another site. */
  private noteForeignPage(): void {
    if (this.page && this.frame.contentDocument === this.page.document) return;
    noteFramedPage();
    if (!this.coming) return;
    const { address, how } = this.coming;
    if (how === 'push') noteOwnStep();
    this.coming = undefined;
    this.page = undefined;
    documents += 1;
    this.trail.arrive(how, { address, referrer: '', state: null, document: documents });
    refresh();
  }
}

/** Tells those who show the web views that one of them has changed. */
function refresh(): void {
  views.value = [...views.value];
}
