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
  contactDetailLoadState?: 'loading' | 'finished';
  contacts_disUsers: readonly ContactWithOrg[];
  contacts_disDepts: readonly DepartmentShort[];
  contacts_openedDepts: readonly DepartmentShort[];
  contacts_rootDept?: Department;
}

type Shown = {
  contacts: readonly ContactWithOrg[];
  depts: readonly DepartmentShort[];
  openedDepts: readonly DepartmentShort[];
};

export interface ContactsActions {
  CONTACTS_INIT_START: { state: 'start' };
  CONTACTS_INIT_COMPLETE: { state: 'success' };
  CONTACTS_INIT_ERROR: { state: 'error'; errorCode?: AddressBookErrorCode };
  INIT_TOP_CONTACTS: { topContacts: readonly ContactRow[] };
  LOGGED_IN_USER_PROFILE_DETAIL: { loggedInUserProfile: UserProfileDetail | null };
  CONTACTS_NAV_LOAD: Shown & { rootDept: Department };
  /** "finished" where it has failed. */
  CONTACTS_DETAIL_IS_LOADING: { contactDetailLoadState: 'loading' | 'finished' };
  CONTACTS_DETAIL_LOAD: Shown & { contactDetailLoadState: 'finished' };
}

const initState = ({ state, errorCode }: { state: RequestState; errorCode?: AddressBookErrorCode }) => ({
  initState: state,
  initErrorCode: errorCode,
});
const shown = ({ contacts, depts, openedDepts }: Shown) => ({
  contacts_disUsers: contacts,
  contacts_disDepts: depts,
  contacts_openedDepts: openedDepts,
});

export const contactsReducer = makeDataSlice<ContactsState, ContactsActions>(
  { contacts_disUsers: [], contacts_disDepts: [], contacts_openedDepts: [] },
  {
    CONTACTS_INIT_START: initState,
    CONTACTS_INIT_COMPLETE: initState,
    CONTACTS_INIT_ERROR: initState,
    INIT_TOP_CONTACTS: assign,
    LOGGED_IN_USER_PROFILE_DETAIL: assign,
    CONTACTS_NAV_LOAD: action => ({ ...shown(action), contacts_rootDept: action.rootDept }),
    CONTACTS_DETAIL_IS_LOADING: assign,
    CONTACTS_DETAIL_LOAD: action => ({ ...shown(action), contactDetailLoadState: action.contactDetailLoadState }),
  },
);
