import type { SavePathQuestion } from '../records';

/** What the composer and the capture windows ask for while a screenshot is taken. */
export type CaptureRequest =
  | {
      /** A request without a type starts one, too. */
      type?: 'start';
      /** The conversation that the screenshot is meant for. */
      cid?: string;
    }
  /**
   * From a capture window: it is ready for its picture, has drawn it, the user has chosen a region in it, writes on
   * it, or has cancelled.
   */
  | { type: 'ready' | 'drawn' | 'select' | 'write' | 'cancel' }
  /** The chosen region is on the clipboard, and in a file at this path. */
  | { type: 'complete'; path: string }
  /** The user wants to save the region as a file. */
  | { type: 'save'; path: string; question: SavePathQuestion };

/** Screenshots, from the dimmed screen to the composer. */
export type CaptureContract = {
  tells: { captureScreen: CaptureRequest | undefined };
  calls: object;
  callsNow: object;
  events: {
    /** A screenshot for the open conversation is in the file at this path. */
    pasteScreenshot: { path: string };
    /** The picture of a capture window's monitor, as a File. */
    capturePicture: unknown;
    /** The user has chosen a region on another monitor. */
    captureChosenElsewhere: undefined;

    // No page of this program hears this.
    /** The screenshot has ended without a picture. */
    captureClosed: undefined;
  };
};
