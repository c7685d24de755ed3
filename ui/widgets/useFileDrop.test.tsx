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

test('a file that is held still can be dropped as long as it is held, and a drag that ends without a word leaves no sign', () => {
  vi.useFakeTimers();
  const take = vi.fn();
  const area = render(<Area take={take} />).container.firstElementChild as Element;
  const file = new File([''], 'plan.pdf');
  const dataTransfer = { types: ['Files'], files: [file] };
  const rest = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
  fireEvent.dragEnter(area, { dataTransfer });
  rest(20_000);
  expect(area.textContent).toBe('drop here');
  fireEvent.pointerMove(document.body); // the browser tells this only when nothing is being dragged
  expect(area.textContent).toBe('');

  fireEvent.dragOver(area, { dataTransfer });
  rest(20_000);
  fireEvent.dragOver(area, { dataTransfer });
  rest(20_000);
  expect(area.textContent).toBe('drop here');
  rest(20_000);
  expect(area.textContent).toBe('');
  fireEvent.drop(area, { dataTransfer });
  expect(take).toHaveBeenCalledWith([file]);
});
