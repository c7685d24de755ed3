import type { AskBackEnd } from '../../shared/messages';
import type { PageFacts } from '../../shared/records';

/** All that a page has of the desktop: its messages, and what it knows of the machine. */
export interface PageDesktop extends AskBackEnd {
  readonly facts: PageFacts;
  /** Where a picked, dropped or pasted file lies; null when it isn't on disk. Known before the page's own listeners run. */
  pathOf(file: File): string | null;
}

/** Put in place by the desktop before a page's first script. */
export const desktop = (globalThis as unknown as { tessaly: PageDesktop }).tessaly;
