import type { Token } from './accounts';
import type { Client } from './clients';
import type { Enterprise, Person } from './world';

/** Who makes a call, and what the call's headers say of them. */
export interface Callers {
  anybody: Record<never, never>;
  /** The client program itself, by its Basic credential; a signed-in one may name its enterprise. */
  client: Record<never, never>;
  /** A signed-in person, by the access token. */
  user: { person: Person; token: Token };
  /** A signed-in person in one of their enterprises. */
  member: { person: Person; token: Token; enterprise: Enterprise };
  /** The same while signing out: the calls that end a session run at once, and each must find it still open. */
  leaver: { person: Person; token: Token; enterprise: Enterprise };
  /** Who asks over the chat link: known since the link was opened. */
  device: { person: Person; token: Token; enterprise: Enterprise; client: Client };
}
export type Caller = keyof Callers;
