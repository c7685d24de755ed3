import type { Department } from '../../shared/records';
import { logger } from '../services/logger';
import { ContactsService, DirectoryError } from '../services/people';
import { UserDirectoryApi } from '../services/servers';
import { AouthorizationManager } from '../services/session';
import type { Work } from '.';

/** Waits until people and departments can be looked up. */
export const initContactsDB = (): Work => async (dispatch, getState) => {
  if (getState().contacts.initState === 'start') return;
  dispatch({ type: 'CONTACTS_INIT_START', state: 'start' });
  try {
    await ContactsService.init();
    AouthorizationManager.updateInitContactsDBLastTime();
    dispatch({ type: 'CONTACTS_INIT_COMPLETE', state: 'success' });
  } catch (error) {
    logger.error('initContactsDB', error);
    const errorCode = error instanceof DirectoryError ? error.errorCode : undefined;
    dispatch({ type: 'CONTACTS_INIT_ERROR', state: 'error', errorCode: errorCode ?? undefined });
  }
};

const AGAIN_MS = 1000;

/** Asks a second time where the first answer fails to come. */
export const initLoggedInUserProfileDetail = (): Work => async dispatch => {
  dispatch({ type: 'LOGGED_IN_USER_PROFILE_DETAIL', loggedInUserProfile: null });
  const ask = () => UserDirectoryApi.getUserProfileDetail();
  const again = () => new Promise(resolve => setTimeout(resolve, AGAIN_MS)).then(ask);
  try {
    const loggedInUserProfile = await ask().catch(again);
    dispatch({ type: 'LOGGED_IN_USER_PROFILE_DETAIL', loggedInUserProfile });
  } catch (error) {
    logger.error('initLoggedInUserProfileDetail', error);
  }
};

/** The last department of `path`, as one walks through the directory. */
async function readLevel(path: Department[]) {
  const id = path.at(-1)?.id;
  const [contacts, depts] = await Promise.all([
    ContactsService.findContactsByDepartmentId(id),
    ContactsService.findDeptsByParentId(id),
  ]);
  return { contacts, depts, openedDepts: path };
}

async function findRoot() {
  const root = await ContactsService.getRootDept();
  if (!root) throw new DirectoryError();
  return root;
}

/** From the root, which needn't be the very top, down to a department that the user may see. */
async function pathTo(id: string | null, root: Department) {
  const path = await ContactsService.findAllFullPathDeptsSync(id);
  return path.slice(
    Math.max(
      0,
      path.findIndex(dept => dept.id === root.id),
    ),
  );
}

export const readDepartment = async (id: string) => readLevel(await pathTo(id, await findRoot()));

/** Where the user works, or the company itself where that isn't to be seen. */
export async function readOwnDepartment() {
  const root = await findRoot();
  const me = await ContactsService.findByIdAsync(String(AouthorizationManager.getUid()), false);
  const path = await pathTo(me?.org_id ?? null, root);
  return { ...(await readLevel(path.some(dept => dept.id === me?.org_id) ? path : [root])), rootDept: root };
}

async function readRootDepartment() {
  const root = await findRoot();
  return { ...(await readLevel([root])), rootDept: root };
}

const showStart =
  (read: typeof readOwnDepartment): Work =>
  async dispatch => {
    try {
      dispatch({ type: 'CONTACTS_NAV_LOAD', ...(await read()) });
    } catch (error) {
      logger.error('contactsLoad', error);
    }
  };

/** Opens the contacts tab at the company itself. */
export const contactsLoadRootDept = () => showStart(readRootDepartment);

/** Shows a department in the contacts tab, or where the user works. */
export const contactsLoad = (id?: string): Work => {
  if (!id) return showStart(readOwnDepartment);
  return async (dispatch, getState) => {
    if (getState().contacts.contactDetailLoadState === 'loading') return;
    dispatch({ type: 'CONTACTS_DETAIL_IS_LOADING', contactDetailLoadState: 'loading' });
    try {
      const shown = await readDepartment(id);
      dispatch({ type: 'CONTACTS_DETAIL_LOAD', ...shown, contactDetailLoadState: 'finished' });
    } catch (error) {
      logger.error('contactsLoad', error);
      dispatch({ type: 'CONTACTS_DETAIL_IS_LOADING', contactDetailLoadState: 'finished' });
    }
  };
};

/** Whose cards the user opens most. */
export const findTopContacts = (): Work => async dispatch => {
  try {
    dispatch({ type: 'INIT_TOP_CONTACTS', topContacts: await ContactsService.findTopContacts() });
  } catch (error) {
    logger.error('findTopContacts', error);
  }
};
