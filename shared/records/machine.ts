/** A notice that the desktop shows, whichever program is in front. */
export interface DesktopNotice {
  title: string;
  text: string;
  /** A picture, at any address that a page can show. */
  icon?: string;
  /** Replaces an earlier notice with the same tag. */
  tag?: string;
}
/** "unshown" means that the desktop doesn't show notices. */
export type NoticeEnd = 'clicked' | 'closed' | 'unshown';

/** A dialog in which the user chooses a path. */
export interface PathQuestion {
  title: string;
  /** The folder that the dialog shows first. */
  folder?: string;
}
export interface SavePathQuestion extends PathQuestion {
  /** The suggested file name. */
  name: string;
  /** Lists only files with these endings (as "png"), under this label. */
  kinds?: { label: string; endings: string[] };
}

export interface PathFacts {
  isFile: boolean;
  isFolder: boolean;
  /** In bytes. */
  size: number;
}
