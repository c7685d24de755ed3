import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useFileDrop } from './useFileDrop';

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

function Area({ take }: { take(files: File[]): void }) {
  const { isDropping, dropArea } = useFileDrop(true, take);
  return <div {...dropArea}>{isDropping && 'drop here'}</div>;
}

test('a drag that ends without a word leaves no sign, and one that only rests can still be dropped', () => {
  vi.useFakeTimers();
  const take = vi.fn();
  const area = render(<Area take={take} />).container.firstElementChild as Element;
  const file = new File([''], 'plan.pdf');
  const dataTransfer = { types: ['Files'], files: [file] };
  fireEvent.dragOver(area, { dataTransfer });
  act(() => void vi.advanceTimersByTime(1900));
  fireEvent.dragOver(area, { dataTransfer });
  act(() => void vi.advanceTimersByTime(1900));
  expect(area.textContent).toBe('drop here');
  act(() => void vi.advanceTimersByTime(200));
  expect(area.textContent).toBe('');
  fireEvent.drop(area, { dataTransfer });
  expect(take).toHaveBeenCalledWith([file]);
});
