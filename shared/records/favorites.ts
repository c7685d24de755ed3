/** A favorite as its server lists it. */
export interface FavoriteEntry {
  id: string;
  type: 'CHANNEL_MESSAGE';
  /** "channel_message://", the conversation's id, "/", the message's id. */
  source: string;
  /** JSON text of its messages. */
  content: string;
  time: string | number;
}
