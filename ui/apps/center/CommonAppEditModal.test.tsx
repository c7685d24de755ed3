import { act, cleanup, createEvent, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterEach, expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { HttpReply } from '../../../shared/records';
import { setSession } from '../../services/session';
import { pause } from '../../services/utils/waiting';
import { RootStore } from '../../store';
import { Surroundings } from '../../widgets/Surroundings';
import { CommonAppEditModal } from './CommonAppEditModal';

const order = () => screen.getAllByRole('listitem').map(row => row.textContent);

/** The dialog with three apps, beside a server that needs this long for an answer. */
function show(delayMs: number) {
  const clusters = [{ service_name: 'com.norvale.tilo', base_url: 'http://tilo.test' }];
  const profile = { id: 1, enterprise: { id: 1, name: 'Norvale', clusters } };
  const token = { access_token: 'Bearer 1', refresh_token: '', creationDate: 0, expiresIn: 0 };
  setSession({ profile, token });
  memoryPage.answer('httpRequest', async (): Promise<HttpReply> => {
    await pause(delayMs);
    return { status: 200, headers: {}, body: '[]' };
  });
  const commonAppList = ['Notes', 'Tasks', 'Plans'].map(name => ({ id: name, app_name: name }));
  RootStore.dispatch({ type: 'SORT_COMMON_APP', commonAppList } as never);
  render(
    <Provider store={RootStore}>
      <Surroundings>
        <CommonAppEditModal onClose={() => {}} />
      </Surroundings>
    </Provider>,
  );
}
afterEach(cleanup);

test('a drag so quick that the pointer never rests over the list counts too', async () => {
  show(0);
  const list = screen.getByRole('list');
  fireEvent.dragStart(screen.getAllByRole('listitem')[0] as Element);
  fireEvent(list, Object.assign(createEvent.dragEnter(list), { clientY: 130 }));
  await act(async () => {
    fireEvent.drop(list);
    fireEvent.dragEnd(list);
  });
  expect(order()).toEqual(['Tasks', 'Plans', 'Notes']);
});

test('moves that are quicker than the server all count', async () => {
  show(20);
  const press = () => fireEvent.keyDown(screen.getByRole('button', { name: /Notes/ }), { key: 'ArrowDown' });
  press();
  await act(() => pause(30)); // the first is still being saved
  press();
  const moved = ['Tasks', 'Plans', 'Notes'];
  for (let times = 0; times < 8; times++) {
    expect(order()).toEqual(moved);
    await act(() => pause(15));
  }
  expect(RootStore.getState().appCenter.commonAppList?.map(({ id }) => id)).toEqual(moved);
});
