import type { Accounts, Token } from './accounts';
import type { Client } from './clients';
import { Refusal } from './endpoints';
import type { Enterprise, Person } from './world';

/** The kinds of callers, with what is known of each from the headers of a request. */
export interface Callers {
  anybody: Record<never, never>;
  /** The client program itself, by its Basic credential; a signed-in one may name its enterprise. */
  client: Record<never, never>;
  /** A signed-in person, identified by the access token. */
  user: { person: Person; token: Token };
  /** A signed-in person in one of their enterprises. */
  member: { person: Person; token: Token; enterprise: Enterprise };
  /**
   * The same during sign-out: several requests then end the session at the same time, and none may fail because another
   * was first.
   */
  leaver: { person: Person; token: Token; enterprise: Enterprise };
  /** A client that asks over the chat link, and has identified itself when it opened the link. */
  device: { person: Person; token: Token; enterprise: Enterprise; client: Client };
}
export type Caller = keyof Callers;

type Headers = Record<string, string | undefined>;

function find(accounts: Accounts, headers: Headers, who: Caller, enterpriseId?: string): object {
  if (who === 'anybody') return {};
  const { authorization = '', 'x-bexa-current-enterprise': asked } = headers;
  const mustBeHere = () => {
    if (!asked) throw new Refusal(400, 'X-Bexa-Current-Enterprise is missing');
    if (asked !== (enterpriseId ?? asked))
      throw new Refusal(403, `this server belongs to enterprise ${enterpriseId}, not ${asked}`);
  };
  if (who === 'client') {
    if (authorization !== `Basic ${accounts.credential}`)
      throw new Refusal(401, "the client's credential is missing or wrong", { error: 'invalid_client' });
    if (enterpriseId) mustBeHere();
    return {};
  }
  const token = accounts.tokenOf(/^Bearer (.+)/.exec(authorization)?.[1] ?? '');
  if (!token) throw new Refusal(401, authorization ? 'unknown access token' : 'no access token');
  if (token.isSignedOut && who !== 'leaver') throw new Refusal(401, 'this session has ended');
  if (token.expiresAt <= Date.now()) throw new Refusal(401, 'the access token has expired');
  const { person } = token;
  if (who === 'user') return { person, token };
  mustBeHere();
  const enterprise = person.enterprises.find(({ id }) => id === asked);
  if (!enterprise) throw new Refusal(403, `${person.name} is no member of enterprise ${asked}`);
  return { person, token, enterprise };
}

/** Identifies the caller by the headers. `enterpriseId` is the enterprise that the server belongs to, if any. */
export const identify = <Who extends Caller>(accounts: Accounts, headers: Headers, who: Who, enterpriseId?: string) =>
  find(accounts, headers, who, enterpriseId) as Callers[Who];
