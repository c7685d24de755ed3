import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { ChannelListItem } from '../../../shared/records';
import { arrive } from '../../services/here';
import { setSession } from '../../services/session';
import { RootStore } from '../../store';
import { Surroundings } from '../../widgets/Surroundings';
import { placeCard } from './placeCard';
import { UserVisitCardModal } from './UserVisitCardModal';

test.each([
  [
    { x: 400, y: 284 },
    { left: 30, top: 24 },
  ],
  [
    { x: 360, y: 285 },
    { left: 0, top: 1 },
  ],
  [
    { x: 400, y: 541, align: 'right' as const },
    { left: 450, top: 256 },
  ],
  [
    { x: 1190, y: 300, align: 'right' as const },
    { left: 840, top: 16 },
  ],
])('a card for %o stands at %o', (place, expected) => {
  expect(placeCard({ id: '1', ...place }, { innerWidth: 1200, innerHeight: 800 } as typeof window)).toEqual(expected);
});

test('a card counts for the frequent contacts and leads to the conversation, but not the own one', async () => {
  const counted: string[] = [];
  const people: Record<string, object> = {
    1: { id: '1', name: '董伟', org_id: 'team' },
    2: { id: '2', name: '徐娜', org_id: 'team', email: 'na.xu@example.com' },
  };
  setSession({ profile: { id: 1 } });
  arrive();
  memoryPage.answer('dbExecute', request => {
    const { method, data } = request as { method: string; data: { contactId: string } };
    if (method === 'increaseContactClickCount') counted.push(data.contactId);
  });
  memoryPage.answer('dbQuery', request => {
    const { method, data } = request as { method: string; data: { uid: string } };
    if (method === 'getContactById') return people[data.uid];
    return method === 'findAllDepts' ? [{ id: 'team', name: '一组', org_type: 0 }] : [];
  });
  const channel = { id: 'c2', type: 'DIRECT', title: '徐娜', profile: { id: '2' } } as ChannelListItem;
  RootStore.dispatch({ type: 'UPDATE_CHANNELS', channelList: [channel] });
  const open = (id: string) => {
    const close = vi.fn();
    const input = { id, x: 400, y: 300 };
    render(
      <Provider store={RootStore}>
        <Surroundings>
          <UserVisitCardModal input={input} close={close} />
        </Surroundings>
      </Provider>,
    );
    return close;
  };
  const send = async () => {
    const button = await screen.findByRole('button', { name: '发送消息' });
    await act(async () => fireEvent.click(button));
  };

  const closeOwn = open('1');
  await send();
  expect([closeOwn.mock.calls, counted]).toEqual([[], []]);
  cleanup();

  const close = open('2');
  await screen.findByText('na.xu@example.com');
  expect(screen.getAllByText('暂无信息')).toHaveLength(2);
  await send();
  expect([close.mock.calls, counted]).toEqual([[[true]], ['2']]);
  expect(RootStore.getState().chat).toMatchObject({ activeChannel: { id: 'c2' }, focusChannel: { id: 'c2' } });
  cleanup();

  const closeHidden = open('3');
  await expect.poll(() => closeHidden.mock.calls).toEqual([[]]);
});
