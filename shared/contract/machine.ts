import type { DesktopNotice, NoticeEnd, PathFacts, PathQuestion, SavePathQuestion } from '../records';

/** What pages ask of the machine. When the user closes a dialog without a choice, the answer is undefined. */
export type MachineContract = {
  tells: {
    /** Closes the notice with this tag, because the user has seen what it is about. */
    closeNotice: { tag: string };
  };
  calls: {
    /** Answered when the user clicks the notice, or when it disappears. */
    showNotice: { data: DesktopNotice; answer: NoticeEnd };
    chooseFolder: { data: PathQuestion; answer: string };
    /**
     * Asks the user where to save something, and answers the path once the file is written. `address` may be a
     * server's, a data URL, or a file on disk. Fails when it can't be loaded or written.
     */
    saveAs: { data: SavePathQuestion & { address: string }; answer: string };
    /** Puts files on the clipboard, to be pasted in a file manager. */
    copyFiles: { data: string[] };
    /** Undefined if the path doesn't exist. */
    pathFacts: { data: string; answer: PathFacts };
  };
  callsNow: object;
  events: object;
};
