export type UpdateState =
  | 'CHECKING_FOR_UPDATE'
  | 'UPDATE_NOT_AVAILABLE'
  /** With the percentage to two decimals. */
  | `UPDATE_DOWNLOADING_${string}`
  | 'UPDATE_DOWNLOADED'
  | 'UPDATE_ERROR';

/** Newer versions of the program. */
export type UpdaterMessages = {
  tells: {
    /** Where versions for this machine lie. */
    setFeedURL: { url: string };
    /** The sender hears of the updater's states from now on, and nobody else. */
    update_state: undefined;
    update_removeRegister: undefined;
    startDownload: undefined;
    quitAndInstall: undefined;
    showUpgradeWindow: undefined;
  };
  calls: object;
  callsNow: object;
  events: {
    update_state: { state: UpdateState; message?: string };
  };
};
