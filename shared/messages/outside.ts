/** What opens in other programs. That something can't be opened is told to the user, not to the page. */
export type OutsideMessages = {
  tells: {
    /** Shows a file in its folder. */
    openFolder: { dir: string; filename: string };
    /** Opens a folder, or something in it. */
    openFileFolder: { dir: string; filename: string };
    openFile: { fullPath: string };
    openUrlByDefaultBrowser: { url: string };
  };
  calls: object;
  callsNow: object;
  events: object;
};
