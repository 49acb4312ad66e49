import { withRuntime } from '../../platform/runtime';

/** What a page can be asked to do by another page of the app. Nothing else crosses from one web view to another. */
export interface Actions {
  /** The home page turns to its column tab of this number. */
  tabClick(n: number): void;
  /** The home page starts its daily pop-ups. */
  'signIn.init'(): void;
  cart_init(): void;
  'personal.init'(): void;
  /** Checkout fetches the address that the order goes to anew. */
  getUserAddress(): void;
  /** The campaign page `activity` shows its pictures. */
  set_imghtml(): void;
}

const offered = new Map<string, (argument: unknown) => void>();

/** Called by a page at its top level with the actions that it can be asked for. */
export function offer(actions: Partial<Actions>): void {
  for (const [name, action] of Object.entries(actions))
    offered.set(name, action as (argument: unknown) => void);
}

/** Carries out an action on this page, where it has one of that name. */
export function act(name: string, argument?: unknown): void {
  offered.get(name)?.(argument);
}

export function takeActions(): void {
  withRuntime((runtime) => runtime.views.onAction(act));
}
