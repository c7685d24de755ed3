export type UpdateState =
  | 'CHECKING_FOR_UPDATE'
  | 'UPDATE_NOT_AVAILABLE'
  /** The percentage has two decimals. */
  | `UPDATE_DOWNLOADING_${string}`
  | 'UPDATE_DOWNLOADED'
  | 'UPDATE_ERROR';

/** The reasons that the user is told in words of their own. Other errors are shown as they come. */
export type UpdateRefusal =
  /** The program runs from a checkout, which isn't updated this way. */
  | 'checkout'
  | 'unsigned'
  | 'other-machine'
  /** The archive is not the one that was released. */
  | 'damaged'
  /** The version was installed before, but didn't start. */
  | 'did-not-start'
  /** The program's folder belongs to another user. */
  | 'not-writable';

/** Newer versions of the program. */
export type UpdaterContract = {
  tells: {
    /** A window shows its content, so this version works. */
    viewShown: undefined;
    /** The address of the versions for this machine. */
    setFeedURL: { url: string };
    /** The sender gets the updater's states from now on, and first the last one. */
    updateState: undefined;
    stopUpdateState: undefined;
    startDownload: undefined;
    quitAndInstall: undefined;
    showUpgradeWindow: undefined;
  };
  calls: {
    /** The versions that were installed before, but didn't start. */
    failedVersions: { answer: string[] };
    // No page of this program sends these.
    /** `code` is 1 if `version` is newer than the running one. */
    checkUpdate: { answer: { code: 0 | 1; version: string } };
    /** The newest version that was found. */
    newestVersion: { answer: { version: string; releaseNotes: string } | false };
    /** The same, always with notes. Fails if no newer version was found. */
    newestNotes: { answer: { version: string; releaseNotes: string } };
    /** The running version has no notes. */
    currentNotes: { answer: false };
  };
  callsNow: object;
  events: {
    /** `message` comes with "UPDATE_ERROR": an `UpdateRefusal`, or the text of another error. */
    updateState: { state: UpdateState; message?: string };
  };
};
