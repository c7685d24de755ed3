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
  shownUsers: readonly ContactWithOrg[];
  shownDepts: readonly DepartmentShort[];
  openedDepts: readonly DepartmentShort[];
  rootDept?: Department;
  contactDetailLoadState?: 'finished' | 'error';
}

export interface ContactsActions {
  INIT_CONTACTS_START: { state: 'start' };
  INIT_CONTACTS_SUCCESS: { state: 'success' };
  INIT_CONTACTS_ERROR: { state: 'error'; errorCode?: AddressBookErrorCode };
  LOAD_TOP_CONTACTS: { topContacts: readonly ContactRow[] };
  LOAD_OWN_PROFILE: { loggedInUserProfile: UserProfileDetail | null };
  LOAD_DEPARTMENT: {
    contacts: readonly ContactWithOrg[];
    depts: readonly DepartmentShort[];
    openedDepts: readonly DepartmentShort[];
    rootDept: Department;
  };
  LOAD_DEPARTMENT_ERROR: object;
}

const initState = ({ state, errorCode }: { state: RequestState; errorCode?: AddressBookErrorCode }) => ({
  initState: state,
  initErrorCode: errorCode,
  contactDetailLoadState: undefined, // what couldn't be read before is read again
});

export const contactsReducer = makeDataSlice<ContactsState, ContactsActions>(
  { shownUsers: [], shownDepts: [], openedDepts: [] },
  {
    INIT_CONTACTS_START: initState,
    INIT_CONTACTS_SUCCESS: initState,
    INIT_CONTACTS_ERROR: initState,
    LOAD_TOP_CONTACTS: assign,
    LOAD_OWN_PROFILE: assign,
    LOAD_DEPARTMENT: ({ contacts, depts, openedDepts, rootDept }) => ({
      shownUsers: contacts,
      shownDepts: depts,
      openedDepts,
      rootDept,
      contactDetailLoadState: 'finished',
    }),
    LOAD_DEPARTMENT_ERROR: () => ({ contactDetailLoadState: 'error' }),
  },
);
