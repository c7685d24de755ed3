import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { openMenu } from '../services/menu';
import { MenuLayer } from './MenuLayer';

test('a menu is walked by keys, and its item finds the focus where it was', () => {
  render(
    <>
      <input aria-label="Message" />
      <MenuLayer />
    </>,
  );
  const field = screen.getByLabelText('Message');
  field.focus();
  const run = vi.fn(() => document.activeElement);
  const open = () =>
    act(() =>
      openMenu({ x: 9, y: 9 }, [
        'line',
        { text: 'Reply', run },
        'line',
        'line',
        { text: 'Recall', isDisabled: true, run },
      ]),
    );
  const press = (key: string) => {
    fireEvent.keyDown(document.activeElement as Element, { key });
    return document.activeElement?.textContent;
  };

  open();
  expect(screen.getAllByRole('separator')).toHaveLength(1);
  expect(['ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowUp', 'Home'].map(press).join()).toBe(
    'Reply,Recall,Reply,Recall,Reply',
  );
  fireEvent.click(screen.getByText('Recall'));
  expect(run).not.toHaveBeenCalled();
  fireEvent.click(screen.getByText('Reply'));
  expect(run).toHaveReturnedWith(field);
  expect(screen.queryByRole('menu')).toBeNull();

  const closings = [() => press('Escape'), () => fireEvent.pointerDown(document.body), () => fireEvent.wheel(field)];
  for (const close of closings) {
    open();
    fireEvent.scroll(document.body); // as a list does when a new message arrives
    expect(screen.getByRole('menu').contains(document.activeElement)).toBe(true);
    close();
    expect(screen.queryByRole('menu')).toBeNull();
    expect(document.activeElement).toBe(field);
  }
});

test('Shift+F10 opens the menu of what has the focus, beside it', () => {
  const item = { text: 'Pin', run: () => {} };
  render(
    <>
      <button type="button" onContextMenu={event => openMenu(event.nativeEvent, [item])}>
        Chat
      </button>
      <MenuLayer />
    </>,
  );
  const chat = screen.getByText('Chat');
  chat.getBoundingClientRect = () => new DOMRect(20, 30, 40, 10);
  chat.focus();
  fireEvent.keyDown(chat, { key: 'F10', shiftKey: true });
  const { left, top } = screen.getByRole('menu').style;
  expect([left, top]).toEqual(['20px', '40px']);
});
