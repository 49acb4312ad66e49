import { signal } from '@preact/signals';

/** Counts the shopper's moves to another place: other goods are sold there, and other shops are near. */
export const moves = signal(0);
