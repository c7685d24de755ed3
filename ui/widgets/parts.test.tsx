import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { eventBus } from '../services/eventBus';
import { GuardedPart } from './Guarded';
import { PopModal } from './PopModal';
import { Surroundings } from './Surroundings';
import { UserWatermark } from './UserWatermark';

afterEach(cleanup);

function Text({ of }: { of: { text?: string } }) {
  if (!of.text) throw new Error('no text');
  return of.text;
}

test('what can’t be drawn costs its own place, until it is tried again', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const part = { text: '' };
  const { container } = render(
    <>
      <Text of={{ text: 'one ' }} />
      <GuardedPart>
        <Text of={part} />
      </GuardedPart>
    </>,
    { wrapper: Surroundings },
  );
  expect(container.textContent).toBe('one 这部分内容无法显示重试');
  part.text = 'part';
  fireEvent.click(screen.getByRole('button', { name: '重试' }));
  expect(container.textContent).toBe('one part');
});

test('a pop-up closes by a click outside and by Escape, but not for what lies above it', () => {
  const close = vi.fn();
  const show = (isOpen: boolean) => (
    <>
      <div role="dialog">
        <input aria-label="above" />
      </div>
      <PopModal isOpen={isOpen} modalClose={close}>
        <input aria-label="inside" />
      </PopModal>
    </>
  );
  const { rerender } = render(show(true));
  fireEvent.keyDown(screen.getByLabelText('above'), { key: 'Escape' });
  expect(close).toHaveBeenCalledTimes(0);
  fireEvent.keyDown(screen.getByLabelText('inside'), { key: 'Escape' });
  act(() => eventBus.emit('wrapBoxOnClick', { timeStamp: 0 })); // it was that which opened it
  act(() => eventBus.emit('wrapBoxOnClick', new Event('click')));
  expect(close).toHaveBeenCalledTimes(2);
  rerender(show(false));
  act(() => eventBus.emit('wrapBoxOnClick', {}));
  expect(close).toHaveBeenCalledTimes(2);
});

test('what stands under a watermark stays as it is when that is switched', () => {
  const show = (isDisplay: boolean) => (
    <UserWatermark isDisplay={isDisplay}>
      <input />
    </UserWatermark>
  );
  const { rerender } = render(show(false));
  const field = screen.getByRole('textbox');
  for (const isDisplay of [true, false]) {
    rerender(show(isDisplay));
    expect(screen.getByRole('textbox')).toBe(field);
  }
});
