import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { ChannelListItem } from '../../../shared/records';
import { openDialogs } from '../../services/dialogs';
import { arrive } from '../../services/here';
import { setSession } from '../../services/session';
import { RootStore } from '../../store';
import { Surroundings } from '../../widgets/Surroundings';
import { ContactsTab } from './ContactsTab';

const above: Record<string, string> = { Company: '', Sales: 'Company', Tests: 'Company' };
const depts = Object.entries(above).map(([id, parent_id]) => ({
  id,
  name: id,
  parent_id,
  org_type: Number(!!parent_id),
}));
const queries: Record<string, (data: Record<string, string>) => unknown> = {
  findContactsByIds: () => [{ id: '1', org_id: 'Sales' }],
  getContactById: () => ({ id: '1', org_id: 'Sales' }),
  findAllDepts: () => depts,
  findDeptById: ({ id }) => depts.find(dept => dept.id === id),
  findDeptsByParentId: ({ parentId }) => depts.filter(({ parent_id }) => parent_id === parentId),
  findContactsByOrgId: ({ orgId }) => [{ id: `in ${orgId}`, name: `Ann of ${orgId}` }],
  countMembers: () => ({ c1: 5, c3: 4 }),
  findTopContacts: () => [{ id: '7', name: 'Ben' }],
};

test('one walks through the departments, to the groups and to people’s cards', async () => {
  setSession({ profile: { id: 1 } });
  arrive();
  let isBroken = true;
  memoryPage.answer('dbManager.getRootDept', () => (isBroken ? undefined : depts[0]));
  memoryPage.answer('dbQuery', request => {
    const { method, data } = request as { method: string; data: never };
    return queries[method]?.(data);
  });
  const channel = (id: string, title: string, type = 'GROUP') => ({ id, title, type }) as ChannelListItem;
  const channelList = [channel('c1', 'Tour'), channel('c2', 'Ann', 'DIRECT'), channel('c3', 'Lunch')];
  RootStore.dispatch({ type: 'UPDATE_CHANNELS', channelList });
  RootStore.dispatch({ type: 'INIT_CONTACTS_SUCCESS', state: 'success' });
  const show = (isShow: boolean) => (
    <Provider store={RootStore}>
      <Surroundings>
        <ContactsTab isShow={isShow} />
      </Surroundings>
    </Provider>
  );
  const read = vi.spyOn(queries, 'findContactsByOrgId');
  const { rerender } = render(show(true));
  const press = async (name: string | RegExp) => {
    const button = await screen.findByRole('button', { name });
    await act(async () => fireEvent.click(button));
  };
  const current = () => screen.getByRole('button', { current: true }).textContent;

  await screen.findByRole('button', { name: /重\s?试/ });
  isBroken = false;
  await press(/重\s?试/);
  await screen.findByText('Ann of Sales');
  expect(read).toHaveBeenCalledTimes(1);
  expect(current()).toBe('Sales');
  await press('Company');
  await screen.findByText('Ann of Company');
  expect(current()).toBe('组织架构');
  const focused = () => document.activeElement as HTMLElement;
  screen.getByRole('button', { name: 'Tests' }).focus();
  fireEvent.keyDown(focused(), { key: 'ArrowUp' });
  expect(focused().title).toBe('Sales');
  fireEvent.keyDown(focused(), { key: 'ArrowDown' });
  await act(async () => focused().click());
  // The first row has the focus, so that the keys work there.
  await vi.waitFor(() => expect(focused().textContent).toContain('Ann of Tests'));
  await press('Ann of Tests');
  expect(openDialogs.get()).toMatchObject([{ name: 'visitCard', input: { id: 'in Tests' } }]);

  // The directory is synchronised while the department is shown.
  queries.findContactsByOrgId = ({ orgId }) => [{ id: '8', name: `Cat of ${orgId}` }];
  await act(async () => RootStore.dispatch({ type: 'INIT_CONTACTS_START', state: 'start' }));
  await screen.findByText('Cat of Tests');
  rerender(show(false));
  rerender(show(true));
  await screen.findByText('Cat of Sales');

  await press('常用联系人');
  await screen.findByText('Ben');
  await press('群组');
  const groups = await screen.findAllByText(/^\(\d\)$/);
  expect(groups.map(({ parentElement }) => parentElement?.textContent)).toEqual(['Lunch(4)', 'Tour(5)']);
  queries.countMembers = () => ({ c1: 5, c3: 6 });
  await act(async () => RootStore.dispatch({ type: 'UPDATE_CHANNELS', channelList: [...channelList] }));
  await press('Lunch (6)');
  expect(RootStore.getState().chat.activeChannel?.id).toBe('c3');

  // The user changes the enterprise while the members are being counted.
  queries.countMembers = () => new Promise(() => {});
  await act(async () => RootStore.dispatch({ type: 'UPDATE_CHANNELS', channelList: [...channelList] }));
  queries.countMembers = () => ({ c1: 2 });
  await act(async () => arrive());
  await act(async () => RootStore.dispatch({ type: 'UPDATE_CHANNELS', channelList }));
  await screen.findByText('(2)');
});
