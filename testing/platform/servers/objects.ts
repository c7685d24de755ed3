import type { Endpoint } from '../endpoints';

/** Where the bytes of files lie. */
export const objects = (): Endpoint[] => [];
