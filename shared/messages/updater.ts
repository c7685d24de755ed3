export type UpdateState =
  | 'CHECKING_FOR_UPDATE'
  | 'UPDATE_NOT_AVAILABLE'
  /** With the percentage to two decimals. */
  | `UPDATE_DOWNLOADING_${string}`
  | 'UPDATE_DOWNLOADED'
  | 'UPDATE_ERROR';

/** Why no update is installed, where the user can be told more than that. */
export type UpdateRefusal =
  /** The program runs from a checkout. */
  | 'checkout'
  | 'unsigned'
  | 'other-machine'
  /** The archive is not the one that was released. */
  | 'damaged'
  /** The version was installed here before, and didn't come up. */
  | 'did-not-start'
  /** The program's folder belongs to somebody else. */
  | 'not-writable';

/** Newer versions of the program. */
export type UpdaterMessages = {
  tells: {
    /** A window has drawn its view: this version works. */
    view_shown: undefined;
    /** Where versions for this machine lie. */
    setFeedURL: { url: string };
    /** The sender hears of the updater's states from now on, and nobody else. */
    update_state: undefined;
    update_removeRegister: undefined;
    startDownload: undefined;
    quitAndInstall: undefined;
    showUpgradeWindow: undefined;
  };
  calls: {
    /** `code` 1: `version` is newer than the one that runs. */
    check_update: { answer: { code: 0 | 1; version: string } };
    /** The newest version that a check has found. */
    updata_lastVersion: { answer: { version: string; releaseNotes: string } | false };
    /** As above, with notes in any case; fails where there is none. */
    updata_lastNotes: { answer: { version: string; releaseNotes: string } };
    /** There are none. */
    update_currentNotes: { answer: false };
  };
  callsNow: object;
  events: {
    /** `message` belongs to "UPDATE_ERROR": a refusal, or any failure's own text. */
    update_state: { state: UpdateState; message?: string };
  };
};
