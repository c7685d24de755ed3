import type { DesktopNotice, NoticeEnd, PathFacts, PathQuestion, SavePathQuestion } from '../records';

/** What pages ask of the machine itself. Dialogs answer nothing when the user closes them without a choice. */
export type MachineMessages = {
  tells: {
    /** Takes the notice with this tag back: what it tells of has been seen. */
    'close-notice': { tag: string };
  };
  calls: {
    /** Answered when the user has clicked the notice, or when it is gone. */
    'show-notice': { data: DesktopNotice; answer: NoticeEnd };
    'choose-folder': { data: PathQuestion; answer: string };
    /**
     * Asks where to save what an address shows (one of a server, a data URL, a file on disk), and answers its path once
     * it is there. Fails when it can't be got or written.
     */
    'save-as': { data: SavePathQuestion & { address: string }; answer: string };
    /** Puts files on the clipboard, for Paste in a file manager. */
    'copy-files': { data: string[] };
    /** Nothing where there is nothing. */
    'path-facts': { data: string; answer: PathFacts };
  };
  callsNow: object;
  events: object;
};
