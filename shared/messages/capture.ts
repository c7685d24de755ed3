import type { SavePathQuestion } from '../records';

/** What the composer and the capture windows say of a screenshot. */
export type CaptureRequest =
  | {
      /** Without a type too. */
      type?: 'start';
      /** The conversation that it is meant for. */
      cid?: string;
    }
  /** A capture window waits for its picture, has drawn it, has a region chosen, wants none. */
  | { type: 'ready' | 'drawn' | 'select' | 'cancel' }
  /** The region is on the clipboard, and in the file at this path. */
  | { type: 'complete'; path: string }
  /** It shall be saved wherever the user wants it. */
  | { type: 'save'; path: string; question: SavePathQuestion };

/** Screenshots, from the dimmed screen to the composer. */
export type CaptureMessages = {
  tells: { 'capture-screen': CaptureRequest | undefined };
  calls: object;
  callsNow: object;
  events: {
    /** A screenshot for the open conversation lies at this path. */
    'image-pasting': { path: string };
    /** The screenshot ended without one. */
    'capture-close': undefined;
    /** Of a capture window's monitor: a File. */
    'capture-picture': unknown;
    /** A region was chosen on another monitor. */
    'capture-chosen-elsewhere': undefined;
  };
};
