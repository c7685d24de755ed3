import type { AskAboutEnterprise, AskApart, AskBackEnd } from '../../shared/contract';
import type { PageFacts } from '../../shared/records';

export { drawable, foreign, readable } from './addresses';
export { wayBack } from './wayBack';

/**
 * All that a page has of the desktop: its messages, and what it knows of the machine.
 *
 * Windows have no frame of the desktop's own. An element with `data-title-strip` moves its window, and maximises it by
 * a double click; buttons, links, fields and elements with `data-no-drag` inside it keep their clicks. The edges resize
 * the window without any doing of the page. A browser's own keys and menus do nothing here, also on text: a page that
 * wants one listens for the key or the right click itself. Pages of other sites are shown by "openView" alone: a frame
 * with an address of its own stays empty.
 */
export interface PageDesktop extends AskBackEnd {
  /** Says and asks something about one enterprise: it is refused where the back end has gone to another one. */
  about(enterprise: string): AskAboutEnterprise;
  readonly facts: PageFacts;
  /** Where a picked, dropped or pasted file lies; null when it isn't on disk. Known before the page's own listeners run. */
  pathOf(file: File): string | null;
  /** Until the page's own listeners hear of the files that were given last; undefined where none are on their way. */
  arriving(): Promise<void> | undefined;
  /** Pastes into what has the focus, as the keys do. */
  paste(): void;
}

/** Put in place by the desktop before a page's first script. What is about an enterprise has to name it. */
export const desktop = (globalThis as unknown as { tessaly: Omit<PageDesktop, 'tell' | 'call'> & AskApart }).tessaly;
