import type { Endpoint } from '../endpoints';

/** The cloud drive. */
export const drive = (): Endpoint[] => [];
