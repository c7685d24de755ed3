import type { LightApplicationRow } from '../../shared/records';
import { makeEmitter } from './emitter';

/** What the parts of one window tell each other past the state store. */
export interface PageEvents {
  /** A light app was chosen in a list. */
  openApp: LightApplicationRow;
  /** The tab of the conversations was clicked twice. */
  scrollToNextUnread: object;
  /** The tab of the apps was clicked. */
  appTabClicked: object;
}

export const eventBus = makeEmitter<PageEvents>();
