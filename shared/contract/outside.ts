/** What opens in other programs. If that fails, the user is told and not the page. */
export type OutsideContract = {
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
