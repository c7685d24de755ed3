import type { PageFacts } from '../../../shared/records';
import { connect } from './connection';

export type { BackEndMessage, PageDoor, PageMessage } from './connection';

/** Names under which the two ends find each other. */
export const names = { binding: '__toBackEnd', door: '__fromBackEnd', callNow: '/.call/' };

/**
 * The script that puts a page's end in place before the page's first own script. It runs in every frame of a window,
 * takes the way to the back end away from all of them, and gives it to the top frame of our own origin alone.
 */
export const pageEnd = (origin: string, facts: PageFacts) => `(() => {
  const names = ${JSON.stringify(names)};
  if (self !== top || location.origin !== ${JSON.stringify(origin)}) return void delete globalThis[names.binding];
  globalThis.tessaly = (${connect})(${JSON.stringify(facts)}, names);
})()`;
