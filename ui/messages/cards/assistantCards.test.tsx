import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { HttpRequest, Message } from '../../../shared/records';
import { openDialogs } from '../../services/dialogs';
import { setSession } from '../../services/session';
import { LocalStoreManager } from '../../services/stores/localStoreManager';
import { LocaleContext } from '../../texts';
import { ExtendedCard } from './ExtendedCard';

beforeEach(() => {
  setSession({
    profile: {
      id: 7,
      enterprise: { id: 12, clusters: [{ service_name: 'com.norvale.ravo.chat', base_url: 'http://chat.test' }] },
    },
    currentEnterprise: 12,
    token: { access_token: 'Bearer x', refresh_token: '', creationDate: Date.now(), expiresIn: 9999 },
  } as never);
  memoryPage.answer('dbQuery', () => []);
  memoryPage.sent.length = 0;
  return cleanup;
});

const show = (detail: object, id = 'm1') => {
  const message = { id, channel: 'c1', from: { user: '9' }, content: { detail: JSON.stringify(detail) } };
  return render(<ExtendedCard message={message as never as Message<'extended/card'>} place="conversation" />);
};
const said = () => document.body.textContent;

test('cards say what is there and leave out what is not', () => {
  show({ type: 'daily', locations: [' A ', '', 'B'], pmPoint: 'Tests' });
  expect(said()).toBe('每日要情A | B下午：Tests由AI提供支持');
  cleanup();
  show({ type: 'approve_universal_card', categoryName: 'Leave', name: 'Li', descriptionList: ['1', '2', '3', '4'] });
  expect(said()).toBe('Leave·【Li】123');
  cleanup();
  show({
    type: 'supervise',
    taskEditable: '1',
    taskName: 'Move',
    startDate: new Date(2027, 0, 4).getTime(),
    endDate: 'soon',
  });
  expect(said()).toBe('督办任务Move事项内容：责任人：交办日期：2027-01-04限办日期：由AI提供支持');
});

test.each([
  { type: 'daily', userId: 77 },
  { type: 'approve_universal_card', name: 'Leave', submitter: { id: 77, realName: '胡欣' } },
])('people have their English names in an English window: %j', async detail => {
  memoryPage.answer('dbQuery', () => [{ id: '77', name: '胡欣', name_global: 'Xin Hu' }]);
  const message = { id: 'm1', content: { detail: JSON.stringify(detail) } };
  render(
    <LocaleContext value="en-US">
      <ExtendedCard message={message as never as Message<'extended/card'>} place="conversation" />
    </LocaleContext>,
  );
  await screen.findByText('Xin Hu');
});

test.each([
  [
    { pcUrl: 'https://a.test/pc', url: 'https://a.test/m' },
    { url: 'https://a.test/pc', mini_win: false },
  ],
  [{ url: 'https://a.test/m' }, { url: 'https://a.test/m', mini_win: true }],
])('%o opens as an app', (button, request) => {
  show({ type: 'daily', button });
  fireEvent.click(screen.getByRole('button', { name: '查看每日要情' }));
  const asked = {
    name: 'openWebApp',
    data: expect.objectContaining({ fromCard: true, ...request }),
  };
  expect(memoryPage.sent).toContainEqual(asked);
});

test.each([
  ['the server says so', 204],
  ['the assistant has taken the card back, though no answer comes', 504],
])('a proposed task is sent once it is complete, and what was typed stays until %s', async (_, outcome) => {
  memoryPage.sent.length = 0;
  const task = { type: 'supervise', taskEditable: 1, taskName: 'Move', data: { task: 7 }, startDate: '2027-01-04' };
  let status = 500;
  memoryPage.answer('httpRequest', () => ({ status, headers: {}, body: '' }));
  const sent = () =>
    memoryPage.sent.filter(({ name }) => name === 'httpRequest').map(({ data }) => data as HttpRequest);
  const content = () => screen.findByLabelText(/事项内容/);
  async function fillAndSave() {
    fireEvent.change(await content(), { target: { value: 'To the third floor' } });
    fireEvent.click(screen.getByRole('button', { name: '责任人' }));
    await act(async () => openDialogs.get()[0].close({ id: '8', name: 'Ann', update_time: '5' } as never));
    await act(async () => void fireEvent.click(screen.getByRole('button', { name: /保\s*存/ })));
  }

  show({ ...task, endDate: '2027-01-03' });
  await fillAndSave();
  expect(sent()).toEqual([]); // refused, because the task would end before it begins
  cleanup();
  show({ ...task, endDate: '2027-01-04' }, 'm2');
  await fillAndSave();
  expect(JSON.parse(sent()[0].body as string)).toMatchObject({
    ...{ action: 'client.chat.message.card.action', from: '7', to: ['9'], enterprise: '12' },
    parameters: {
      ...{ messageId: 'm2', channelId: 'c1', type: 'supervise', data: { task: 7 }, taskName: 'Move' },
      ...{ responsiblePerson: [{ id: '8', realName: 'Ann', lastUpdate: '5' }], divisionLeader: [] },
      ...{ startDate: new Date(2027, 0, 4).getTime(), endDate: new Date(2027, 0, 4).getTime() },
    },
  });
  await expect
    .poll(() => LocalStoreManager.getSuperviseDraft('m2'))
    .toMatchObject({ taskContent: 'To the third floor' });
  cleanup();
  show({ ...task, endDate: '2027-01-04' }, 'm2');
  expect(await content()).toHaveProperty('value', 'To the third floor');
  status = outcome;
  memoryPage.answer('dbQuery', () => ({ isRecalled: true }));
  await act(async () => void fireEvent.click(screen.getByRole('button', { name: /保\s*存/ })));
  await expect.poll(() => LocalStoreManager.getSuperviseDraft('m2')).toBeNull();
});

test('what was typed into a proposed task is stored where it belongs, though its user goes at once', async () => {
  const key = '7_12_supervise-edit-local-store-key';
  const stored = () => memoryPage.page.callNow('getSetting', { store: 'encryptionConfig', key });
  show({ type: 'supervise', taskEditable: 1 }, 'm3');
  const write = async (value: string) =>
    fireEvent.change(await screen.findByLabelText(/事项内容/), { target: { value } });
  await write('half');
  setSession({ currentEnterprise: 13 });
  await expect.poll(stored).toMatchObject({ m3: { taskContent: 'half' } });

  setSession({ currentEnterprise: 12 });
  await write('a thought');
  fireEvent(window, new Event('pagehide'));
  expect(stored()).toMatchObject({ m3: { taskContent: 'a thought' } });
});
