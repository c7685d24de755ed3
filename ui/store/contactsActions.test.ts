import { expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { arrive } from '../services/here';
import { setSession } from '../services/session';
import { RootStore } from '.';
import { contactsLoad, contactsLoadRootDept } from './contactsActions';

const depts = [
  { id: 'top', name: 'Top', parent_id: '', visible: 1 },
  { id: 'root', name: 'Root', parent_id: 'top', visible: 1 },
  { id: 'team', name: 'Team', parent_id: 'root', visible: 1 },
];

test('the contacts tab begins where the user works, goes to the department asked for last, and survives one that fails', async () => {
  let isBroken = false;
  let workplace = 'team';
  setSession({ profile: { id: 7 } });
  arrive();
  memoryPage.answer('dbManager.getRootDept', () => depts[1]);
  memoryPage.answer('dbQuery', query => {
    const { method, data } = query as { method: string; data: { orgId?: string } };
    if (isBroken) return { errCode: -1, error: 'broken' };
    if (method === 'findAllDepts') return depts;
    if (method === 'getContactById') return { id: '7', org_id: workplace };
    if (method !== 'findContactsByOrgId') return [];
    const people = [{ id: `someone in ${data.orgId}` }];
    return new Promise(resolve => setTimeout(resolve, data.orgId === 'root' ? 20 : 0, people));
  });
  const shown = () => {
    const { shownUsers, openedDepts } = RootStore.getState().contacts;
    return [...openedDepts.map(({ id }) => id), shownUsers[0]?.id];
  };

  await RootStore.dispatch(contactsLoad());
  expect(shown()).toEqual(['root', 'team', 'someone in team']);
  workplace = 'elsewhere';
  await RootStore.dispatch(contactsLoad());
  expect(shown()).toEqual(['root', 'someone in root']);
  await RootStore.dispatch(contactsLoad('team'));
  expect(shown()).toEqual(['root', 'team', 'someone in team']);
  isBroken = true;
  await RootStore.dispatch(contactsLoad('root'));
  isBroken = false;
  await RootStore.dispatch(contactsLoad('root'));
  expect(shown()).toEqual(['root', 'someone in root']);
  await Promise.all([RootStore.dispatch(contactsLoadRootDept()), RootStore.dispatch(contactsLoad('team'))]);
  expect(shown()).toEqual(['root', 'team', 'someone in team']);
  await RootStore.dispatch(contactsLoadRootDept());
  expect(shown()).toEqual(['root', 'someone in root']);
});
