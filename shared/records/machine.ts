/** A notice of the desktop's own, seen whatever has the screen. */
export interface DesktopNotice {
  title: string;
  text: string;
  /** A picture, by any address that a page can draw. */
  icon?: string;
  /** The notice takes the place of the earlier one with the same tag. */
  tag?: string;
}
/** How a notice ended; "unshown" where the desktop shows none. */
export type NoticeEnd = 'clicked' | 'closed' | 'unshown';

/** What the user is asked for a path. */
export interface PathQuestion {
  title: string;
  /** Where the dialog begins. */
  folder?: string;
}
export interface SavePathQuestion extends PathQuestion {
  /** The name that the file gets unless the user changes it. */
  name: string;
  /** Only files with these endings ("png") are listed, under this label. */
  kinds?: { label: string; endings: string[] };
}

export interface PathFacts {
  isFile: boolean;
  isFolder: boolean;
  /** In bytes. */
  size: number;
}
