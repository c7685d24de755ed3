/**
 * How the chat server's last answers fit to what it has pushed: they may be older, or newer. Each thread has one
 * connection.
 */

/** Where a message stands. */
export interface Place {
  id: string;
  channel: string;
  time: number;
}

/** What has happened since the server was last asked for its list. */
export const since = {
  /** Groups that the user has come into. */
  entered: new Set<string>(),
  /** Conversations that were read, each with the time of the last message that was there. */
  read: new Map<string, number>(),
  /** Messages of others that were taken back, by their ids. */
  recalled: new Map<string, Place>(),
};

/**
 * Recalls that came before their messages, by whose ids they stand: what a server answers may be older than the recall.
 */
export const earlyRecalls = new Map<string, { userId?: string | number; userName: string; isOld: boolean }>();

/** The messages of which a conversation's unread number was made, and the time from the first to the last one. */
interface Counted {
  ids: ReadonlySet<string>;
  from: number;
  upTo: number;
}
/** By conversation, as long as the user hasn't read it since the server has counted. */
export const counted = new Map<string, Counted>();

/**
 * Whether a message is in its conversation's unread number, if it is unread at all. The server's number lacks what was
 * taken back before, and so does its answer: it lists older and newer messages, but not that one.
 */
export function isInNumber({ id, channel, time }: Place) {
  const known = counted.get(channel);
  return !known || known.ids.has(id) || time < known.from || time > known.upTo;
}
