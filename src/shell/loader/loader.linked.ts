import { begin } from './loader.begin';

/** For pages that link their scripts themselves: those have run, or failed, by the time that the page is read. */
document.addEventListener('DOMContentLoaded', begin);
