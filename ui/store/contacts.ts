import type {
  AddressBookErrorCode,
  ContactRow,
  ContactWithOrg,
  Department,
  DepartmentShort,
} from '../../shared/records';
import type { UserProfileDetail } from '../services/servers';
import { assign, makeDataSlice, type RequestState } from './slice';

export interface ContactsState {
  /** Whether the user's directory can be asked. */
  initState?: RequestState;
  initErrorCode?: AddressBookErrorCode;
  topContacts?: readonly ContactRow[];
  /** Null while it is fetched. */
  loggedInUserProfile?: UserProfileDetail | null;

  // The contacts tab: the department shown, with the way to it from the company down.
  contacts_disUsers: readonly ContactWithOrg[];
  contacts_disDepts: readonly DepartmentShort[];
  contacts_openedDepts: readonly DepartmentShort[];
  contacts_rootDept?: Department;
  contactDetailLoadState?: 'finished' | 'error';
}

export interface ContactsActions {
  CONTACTS_INIT_START: { state: 'start' };
  CONTACTS_INIT_COMPLETE: { state: 'success' };
  CONTACTS_INIT_ERROR: { state: 'error'; errorCode?: AddressBookErrorCode };
  INIT_TOP_CONTACTS: { topContacts: readonly ContactRow[] };
  LOGGED_IN_USER_PROFILE_DETAIL: { loggedInUserProfile: UserProfileDetail | null };
  CONTACTS_NAV_LOAD: {
    contacts: readonly ContactWithOrg[];
    depts: readonly DepartmentShort[];
    openedDepts: readonly DepartmentShort[];
    rootDept: Department;
  };
  CONTACTS_NAV_ERROR: object;
}

const initState = ({ state, errorCode }: { state: RequestState; errorCode?: AddressBookErrorCode }) => ({
  initState: state,
  initErrorCode: errorCode,
  contactDetailLoadState: undefined, // what couldn't be read before is read again
});

export const contactsReducer = makeDataSlice<ContactsState, ContactsActions>(
  { contacts_disUsers: [], contacts_disDepts: [], contacts_openedDepts: [] },
  {
    CONTACTS_INIT_START: initState,
    CONTACTS_INIT_COMPLETE: initState,
    CONTACTS_INIT_ERROR: initState,
    INIT_TOP_CONTACTS: assign,
    LOGGED_IN_USER_PROFILE_DETAIL: assign,
    CONTACTS_NAV_LOAD: ({ contacts, depts, openedDepts, rootDept }) => ({
      contacts_disUsers: contacts,
      contacts_disDepts: depts,
      contacts_openedDepts: openedDepts,
      contacts_rootDept: rootDept,
      contactDetailLoadState: 'finished',
    }),
    CONTACTS_NAV_ERROR: () => ({ contactDetailLoadState: 'error' }),
  },
);
