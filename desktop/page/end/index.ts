import type { PageFacts } from '../../../shared/records';
import { served } from '../addresses';
import { connect } from './connection';
import { followFiles } from './files';
import { tellHandles } from './frame';
import { guardKeys, guardWindow } from './guards';
import { hosted } from './hosted';
import { followNewWindows } from './newWindows';
import { askForViews } from './questions';

export type { BackEndMessage, PageMessage } from './connection';
export type { DragPart } from './frame';
export { ICON_SIZE, readIcon } from './icon';
export type { HostedAnswer, HostedQuestion } from './questions';

/** Names under which the two ends find each other. */
export const names = { binding: '__toBackEnd', door: '__fromBackEnd', callNow: served.call };

export interface PageEndOptions {
  origin: string;
  facts: PageFacts;
  hasFrame: boolean;
  isResizable: boolean;
}

/**
 * The script that puts a page's end in place before the page's first own script. It runs in every frame of a window,
 * takes the way to the back end away from all of them, and gives it to the top frame of our own origin alone.
 */
export const pageEnd = ({ origin, facts, hasFrame, isResizable }: PageEndOptions) => `(() => {
  (${guardKeys})();
  const names = ${JSON.stringify(names)};
  if (self !== top || location.origin !== ${JSON.stringify(origin)}) return void delete globalThis[names.binding];
  const connection = (${connect})(${JSON.stringify(facts)}, names);
  const files = (${followFiles})(file => connection.call('.path', undefined, file));
  globalThis.tessaly = Object.freeze({ ...connection, ...files, paste: () => connection.tell('.paste') });
  (${guardWindow})(connection, ${JSON.stringify(hosted.goOn)});
  (${askForViews})(connection);
  (${followNewWindows})(url => connection.tell('.new-window', url));
  ${hasFrame ? '' : `(${tellHandles})(connection, ${isResizable});`}
})()`;
