import { desktop } from '../../../desktop/page';
import type { Enterprise, OAuthToken, UserProfile } from '../../../shared/records';
import type { MessageKey } from '../../texts';

/** The organisation whose own passport this installation signs in at: the lookup's answer and the code that was typed. */
export interface BoundEnterpriseInfo {
  /** Base address of its passport. */
  u?: string;
  /** Its name. */
  n?: string;
  /** What account names end with there. */
  mail?: string;
  code?: string;
}

export const BINDING_KEY = 'bind_org_info';

const fields = {
  token: undefined as OAuthToken | undefined,
  /** The session is over, by the user's own wish or for this reason: nothing is renewed until the next login. */
  end: undefined as { reason?: MessageKey } | undefined,
  profile: undefined as UserProfile | undefined,
  currentEnterprise: '' as Enterprise['id'],
  bindEnterpriseInfo: desktop.callNow('getSetting', { store: 'config', key: BINDING_KEY }) as
    | BoundEnterpriseInfo
    | undefined,
  /** The machine's id, "" when the desktop knows none. */
  udid: '',

  /** With its "Bearer " prefix; empty without a token. */
  get access_token() {
    return fields.token?.access_token ?? '';
  },
};

/** Who is signed in on this page, and where. Everything else of the session reads this. */
export const session: Readonly<typeof fields> = fields;

const listeners = new Set<() => void>();
/** Hears of every change, in the order of the listening. */
export function onSessionChange(run: () => void) {
  listeners.add(run);
  return () => void listeners.delete(run);
}
export const tellSessionChange = () => {
  for (const run of listeners) run();
};

/** The one way in which the session changes: every screen that shows it hears of it. */
export function setSession(change: Partial<Omit<typeof fields, 'access_token'>>) {
  Object.assign(fields, change);
  tellSessionChange();
}

/** The first reason stays: what fails afterwards fails because of it. */
export const endSession = (reason?: MessageKey) => session.end || setSession({ end: { reason } });
