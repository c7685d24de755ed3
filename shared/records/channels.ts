/** A conversation as pages and the server hand it to the store. */
export interface ChannelRecord {
  id: string;
  /** "GROUP", "DIRECT", "SERVICE", "CAST", "FILE_TRANSFER" … */
  type?: string;
  name?: string;
  title?: string;
  owner?: string | number;
  input?: number;
  stick?: boolean | number;
  hide?: boolean | number;
  dnd?: boolean | number;
  silent?: boolean | number;
  creationDate?: string | number;
  lastUpdate?: string | number;
  /** The last message. */
  msg?: unknown;
  profile?: unknown;
  serviceId?: string;
  control?: { onlyAdminInviteNewMember?: boolean };
  admin_invite_only?: boolean | number;
  members?: (string | number)[];
  administrators?: (string | number)[];
}

/** A member or administrator whom the directory knows. */
export interface ChannelUser {
  id: string;
  name: string | null;
  update_time: string | null;
  is_group_admin: number | null;
  name_global: string | null;
  pinyin: string | null;
}

/** A conversation as the store returns it. */
export interface LocalChannelRecord {
  id: string;
  name: string | null;
  title: string | null;
  type: string | null;
  owner: string | null;
  stick: boolean;
  hide: boolean;
  dnd: boolean;
  silent: boolean;
  admin_invite_only: number | null;
  input: number | null;
  creationDate: string | number | null;
  lastUpdate: string | number | null;
  /** JSON text of the last message. */
  lastMsg: string | null;
  /** `lastMsg`, parsed; in lists of conversations only. */
  msg?: unknown;
  profile: unknown;
  serviceId: string | null;
  members?: string[];
  memberUsers?: ChannelUser[];
  administrators?: string[];
  administratorsUsers?: ChannelUser[];
}

export interface GroupAnnouncement {
  /** The conversation's id. */
  channel: string;
  announcement?: string | null;
  /** "1" once the user has read it. */
  readState?: string | null;
  lastUpdate?: string | number | null;
  /** The same time in the server's record, which pages hand on. */
  last_update?: string | number | null;
}
