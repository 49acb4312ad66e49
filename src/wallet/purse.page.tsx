/*
 * Opens the wallet with the screens that its module lists.
 */
import { openWallet, screens } from './purse/wallet';

openWallet(screens);
