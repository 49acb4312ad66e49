/*
 * Asks for the cart early, if a phoneUser record is stored.
 */
import { isOurs, sendFirst } from '../shell/loader/first';
import { stored } from '../shell/storage';

if (isOurs() && stored.record('phoneUser')) sendFirst('phone/user/find_shop_car');
