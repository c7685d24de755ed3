import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { refreshPeople } from '../services/people/people';
import { setSession } from '../services/session';
import { RootStore } from '../store';
import { Surroundings } from '../widgets/Surroundings';
import { DialogLayer } from './dialogs';
import { LeftAvatar } from './LeftAvatar';

const show = () =>
  render(
    <Provider store={RootStore}>
      <Surroundings>
        <LeftAvatar />
        <DialogLayer />
      </Surroundings>
    </Provider>,
  );

test('the own card shows the profile until the directory is there, and closes before the menu', async () => {
  let people: object[] = [];
  memoryPage.answer('dbQuery', request => {
    const { method } = request as { method: string };
    return method === 'findContactsByIds' ? people : { id: '9', name: '产品部' };
  });
  localStorage.setItem('usernamezh', '林夏');
  setSession({
    profile: { id: 7, mail: 'own@acme.test', phone: '139', enterprises: [{ id: 1, name: 'Acme' }] },
    currentEnterprise: 1,
  });
  show();
  const rows = () => [...document.querySelectorAll('.personal-menu-card p')].map(row => row.textContent);
  fireEvent.click(screen.getByRole('button'));
  const ground = screen.getByRole('dialog').parentElement as Element;
  // The second half of the double click that has opened the menu.
  expect(fireEvent.mouseDown(ground, { detail: 2 })).toBe(false); // or Escape would no longer reach the menu
  fireEvent.click(ground, { detail: 2 });
  fireEvent.click(screen.getByRole('button', { name: '我的名片' }));
  await act(async () => {});
  expect(rows()).toEqual(['Acme', 'own@acme.test', '139']);

  people = [{ id: '7', name: '林夏', office: '设计师', email: 'xia@acme.test', tel: '010', org_id: '9' }];
  await act(async () => refreshPeople());
  await screen.findByText('产品部');
  expect(rows()).toEqual(['设计师', '产品部', 'xia@acme.test', '139', '010']);

  fireEvent.click(ground);
  expect([rows().length, screen.queryAllByRole('dialog').length]).toEqual([0, 1]);
  expect(document.activeElement).toBe(screen.getByRole('dialog'));
  fireEvent.click(ground);
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('by keys alone one signs out or thinks better of it, and goes on at the own picture', async () => {
  show();
  const picture = screen.getByRole('button');
  picture.focus();
  fireEvent.click(picture);
  fireEvent.keyDown(document.activeElement as Element, { key: 'End' });
  expect(document.activeElement?.textContent).toBe('退出登录');
  fireEvent.click(document.activeElement as Element);
  const cancel = await screen.findByRole('button', { name: '取消' });
  cancel.focus();
  fireEvent.click(cancel);
  expect(document.activeElement).toBe(picture);

  fireEvent.click(picture);
  expect(fireEvent.keyDown(document.activeElement as Element, { keyCode: 65, ctrlKey: true })).toBe(false);
  act(() => picture.focus()); // Tab has led out of the menu
  expect(screen.queryByRole('dialog')).toBeNull();
});
