import { act, createEvent, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { HttpReply } from '../../../shared/records';
import { setSession } from '../../services/session';
import { RootStore } from '../../store';
import { Surroundings } from '../../widgets/Surroundings';
import { CommonAppEditModal } from './CommonAppEditModal';

test('a drag so quick that the pointer never rests over the list counts too', async () => {
  const clusters = [{ service_name: 'com.norvale.tilo', base_url: 'http://tilo.test' }];
  const profile = { id: 1, enterprise: { id: 1, name: 'Norvale', clusters } };
  const token = { access_token: 'Bearer 1', refresh_token: '', creationDate: 0, expiresIn: 0 };
  setSession({ profile, token });
  memoryPage.answer('http-request', (): HttpReply => ({ status: 200, headers: {}, body: '[]' }));
  const commonAppList = ['Notes', 'Tasks', 'Plans'].map(name => ({ id: name, app_name: name }));
  RootStore.dispatch({ type: 'SORT_COMMON_APP', commonAppList } as never);
  render(
    <Provider store={RootStore}>
      <Surroundings>
        <CommonAppEditModal onClose={() => {}} />
      </Surroundings>
    </Provider>,
  );
  const list = screen.getByRole('list');
  fireEvent.dragStart(screen.getAllByRole('listitem')[0] as Element);
  fireEvent(list, Object.assign(createEvent.dragEnter(list), { clientY: 130 }));
  await act(async () => {
    fireEvent.drop(list);
    fireEvent.dragEnd(list);
  });
  expect(screen.getAllByRole('listitem').map(row => row.textContent)).toEqual(['Tasks', 'Plans', 'Notes']);
});
