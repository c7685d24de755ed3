import type { Department } from '../../shared/records';
import { database } from '../services/database';
import { whileHere } from '../services/here';
import { logger } from '../services/logger';
import { ContactsService, DirectoryError } from '../services/people';
import { UserDirectoryApi } from '../services/servers';
import { getUid, updateInitContactsDBLastTime } from '../services/session';
import { makeTurns } from '../services/utils/turns';
import { pause } from '../services/utils/waiting';
import type { Work } from '.';

/** Waits until people and departments can be looked up. */
export const initContactsDB = (): Work => async (dispatch, getState) => {
  if (getState().contacts.initState === 'start') return;
  dispatch({ type: 'INIT_CONTACTS_START', state: 'start' });
  try {
    await ContactsService.init();
    updateInitContactsDBLastTime();
    dispatch({ type: 'INIT_CONTACTS_SUCCESS', state: 'success' });
  } catch (error) {
    logger.error('initContactsDB', error);
    const errorCode = error instanceof DirectoryError ? error.errorCode : undefined;
    dispatch({ type: 'INIT_CONTACTS_ERROR', state: 'error', errorCode: errorCode ?? undefined });
  }
};

const AGAIN_MS = 1000;

/** Loads the user's own details, with a second attempt if the first one fails. */
export const initLoggedInUserProfileDetail = (): Work => async dispatch => {
  dispatch({ type: 'LOAD_OWN_PROFILE', loggedInUserProfile: null });
  const ask = () => UserDirectoryApi.getUserProfileDetail();
  const again = () => whileHere(pause(AGAIN_MS)).then(ask);
  try {
    const loggedInUserProfile = await ask().catch(again);
    dispatch({ type: 'LOAD_OWN_PROFILE', loggedInUserProfile });
  } catch (error) {
    logger.error('initLoggedInUserProfileDetail', error);
  }
};

async function findRoot() {
  const root = await ContactsService.getRootDept();
  if (!root) throw new DirectoryError();
  return root;
}

/**
 * The departments from `root` down to this one. `root` needn't be the top of the company: the user may see only a part
 * of it.
 */
async function pathTo(id: string | null, root: Department) {
  const path = await ContactsService.findKnownFullPathDepts(id);
  return path.slice(
    Math.max(
      0,
      path.findIndex(dept => dept.id === root.id),
    ),
  );
}

/** The people and departments in the last department of `path`. */
async function readLevel(path: Department[], rootDept: Department) {
  const id = path.at(-1)?.id;
  const [contacts, depts] = await Promise.all([
    ContactsService.findContactsByDepartmentId(id),
    database.query('findDeptsByParentId', { parentId: id }),
  ]);
  return { contacts, depts, openedDepts: path, rootDept };
}

export async function readDepartment(id: string) {
  const root = await findRoot();
  return readLevel(await pathTo(id, root), root);
}

/** Where the user works, or the company itself where that isn't to be seen. */
export async function readOwnDepartment() {
  const root = await findRoot();
  const me = await ContactsService.loadById(getUid(), false);
  const path = await pathTo(me?.org_id ?? null, root);
  return readLevel(path.some(dept => dept.id === me?.org_id) ? path : [root], root);
}

async function readRootDepartment() {
  const root = await findRoot();
  return readLevel([root], root);
}

const askForLevel = makeTurns();

/** Shows what `read` finds, unless something else was asked for since. */
const show =
  (read: typeof readRootDepartment): Work =>
  async dispatch => {
    const isLatest = askForLevel();
    try {
      const found = await read();
      if (isLatest()) dispatch({ type: 'LOAD_DEPARTMENT', ...found });
    } catch (error) {
      logger.error('contactsLoad', error);
      if (isLatest()) dispatch({ type: 'LOAD_DEPARTMENT_ERROR' });
    }
  };

/** Shows the company itself in the contacts tab. */
export const contactsLoadRootDept = () => show(readRootDepartment);
/** Shows a department there, or where the user works. */
export const contactsLoad = (id?: string) => show(() => (id ? readDepartment(id) : readOwnDepartment()));

/** Whose cards the user opens most. */
export const findTopContacts = (): Work => async dispatch => {
  try {
    dispatch({ type: 'LOAD_TOP_CONTACTS', topContacts: await database.query('findTopContacts') });
  } catch (error) {
    logger.error('findTopContacts', error);
  }
};
