import { desktop } from '../../../desktop/page';
import type { AddressBookErrorCode, DirectorySyncStatus } from '../../../shared/records';
import { forEnterprise, here } from '../here';
import { getInitContactsDBLastTime } from '../session/configs';
import { isOlderThan } from '../utils/dates';
import { forgetDepartments } from './departments';
import { refreshPeople } from './people';

interface PartState {
  /** Undefined before the first answer. */
  status?: DirectorySyncStatus;
  errorCode?: AddressBookErrorCode | null;
}

/** The stored directory can't be used. */
export class DirectoryError extends Error {
  constructor(readonly errorCode?: AddressBookErrorCode | null) {
    super(errorCode ?? 'the directory is not ready');
  }
}

const parts = {
  contacts: { check: 'checkContactsDbStatus', repeat: 'initContactsDb' },
  organization: { check: 'checkOrganizationDbStatus', repeat: 'initOrganizationDb' },
} as const;
type Part = keyof typeof parts;

const states: Record<Part, PartState> = { contacts: {}, organization: {} };
const waiting: Record<Part, ((state: PartState) => void)[]> = { contacts: [], organization: [] };
forEnterprise(() => {
  for (const part of Object.keys(parts) as Part[]) [states[part], waiting[part]] = [{}, []];
});

/**
 * Takes in how far one part of the directory is: as an answer, or because the back end has synchronised it by itself.
 */
function hear(part: Part, state: PartState) {
  states[part] = state;
  if (state.status === 'initSuccess') {
    if (part === 'organization') forgetDepartments();
    refreshPeople(); // people's records have the names of their departments in them
  }
  for (const resolve of waiting[part].splice(0)) resolve(state);
}
desktop.on('contactsInit', ({ contacts_status: status, errorCode }) => hear('contacts', { status, errorCode }));
desktop.on('organizationInit', ({ organization_status: status, errorCode }) =>
  hear('organization', { status, errorCode }),
);

function ask(part: Part) {
  const answer = new Promise<PartState>(resolve => waiting[part].push(resolve));
  here.tell(parts[part][states[part].status === 'initError' ? 'repeat' : 'check']);
  return answer;
}

const MAX_AGE_MS = 2 * 3600 * 1000;

async function refresh(): Promise<PartState[]> {
  const answer = await here.call('updateDirectory');
  if (!answer) throw new DirectoryError();
  hear('contacts', { status: answer.contactsStatus, errorCode: answer.contactsErrorCode });
  hear('organization', { status: answer.organizationStatus, errorCode: answer.organizationErrorCode });
  return Object.values(states);
}

/** Resolves when people and departments can be looked up. A directory that is older than two hours is fetched anew. */
export async function init() {
  const isKnown = states.contacts.status && states.organization.status;
  const isOld = isOlderThan(MAX_AGE_MS, getInitContactsDBLastTime());
  const answers = await (isKnown && isOld ? refresh() : Promise.all([ask('contacts'), ask('organization')]));
  const failed = answers.find(({ status }) => status !== 'initSuccess');
  if (failed) throw new DirectoryError(failed.errorCode);
}
