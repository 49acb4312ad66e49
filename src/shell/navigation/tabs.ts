import type { Actions } from './actions';

interface TabPage {
  /** What the page is asked to do when it is shown again: in the app its web view stays alive. */
  refresh?: keyof Actions;
  /** Only a member has it. */
  isPersonal?: true;
}

/** The pages that the tab bar leads to. */
export const tabs: Record<string, TabPage | undefined> = {
  index: { refresh: 'signIn.init' },
  sort: {},
  cart: { refresh: 'cart_init', isPersonal: true },
  videoList: {},
  message: { isPersonal: true },
  personal: { refresh: 'personal.init', isPersonal: true },
};

export const isTab = (key: string) => key in tabs;
