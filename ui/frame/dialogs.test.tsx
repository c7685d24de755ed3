import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { type Dialogs, openDialog, openDialogs } from '../services/dialogs';
import { Surroundings } from '../widgets/Surroundings';
import { DialogLayer } from './dialogs';

// In test mode the widget library gives all dialogs the same id and can't tell which one is on top.
vi.stubEnv('NODE_ENV', 'development');
const show = () => {
  render(
    <Surroundings>
      <input aria-label="Message" />
      <DialogLayer />
    </Surroundings>,
  );
  const field = screen.getByLabelText('Message');
  field.focus();
  return field;
};
function ask(question: Dialogs['confirm']['input']) {
  let answer: Promise<true | undefined> | undefined;
  act(() => void (answer = openDialog('confirm', question)));
  return answer;
}
const pressEscape = () => fireEvent.keyDown(document.activeElement as Element, { key: 'Escape', keyCode: 27 });

test('Escape closes the topmost dialog alone, and the focus goes back to where each was opened', async () => {
  const field = show();
  const first = ask({ title: 'Leave?' });
  const leave = await screen.findByRole('button', { name: '取消' });
  act(() => leave.focus());
  const second = ask({ title: 'Really?', cancelTitle: '' });
  await screen.findByRole('dialog', { name: 'Really?' });

  pressEscape();
  fireEvent.click(screen.getAllByRole('button', { name: '确定' }).at(-1) as Element);
  expect(await second).toBe(true);
  expect(screen.getByRole('dialog', { name: 'Leave?' })).toBeTruthy();
  expect(document.activeElement).toBe(leave);
  pressEscape();
  expect(await first).toBeUndefined();
  expect(document.activeElement).toBe(field);
});

test('a double click opens a dialog once, and two clicks open it twice', async () => {
  const field = show();
  field.onclick = () => void ask({ title: 'Send?' });
  const dialogs = async () => (await screen.findAllByRole('dialog', { name: 'Send?' })).length;
  for (const detail of [1, 2]) fireEvent.click(field, { detail });
  expect(await dialogs()).toBe(1);
  fireEvent.click(field, { detail: 1 });
  expect(await dialogs()).toBe(2);
  act(() => openDialogs.set([]));
});

test('a question stays until its work is done, and says yes only when it has succeeded', async () => {
  show();
  let finish = () => {};
  const work = () => new Promise<void>(resolve => void (finish = resolve));
  const answer = ask({ title: 'Sign out?', work });
  fireEvent.click(await screen.findByRole('button', { name: '确定' }));
  expect(screen.getByRole<HTMLButtonElement>('button', { name: '取消' }).disabled).toBe(true);
  await act(async () => finish());
  expect(await answer).toBe(true);
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('a dialog that can’t be drawn closes', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  show();
  expect(await ask(undefined as never)).toBeUndefined();
  expect(screen.queryByRole('dialog')).toBeNull();
});
