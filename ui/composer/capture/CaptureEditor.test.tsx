/*
 * Plays pointer events on the body to choose a region of 400 by 300 at (100, 100), and then writes
 * three texts in it. The expected areas show how a dragged area is taken as it is, while a clicked
 * one is placed by `textPlace`.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { CaptureEditor } from './CaptureEditor';
import type { Still } from './Still';

type Point = [x: number, y: number];
function drag([x, y]: Point, [toX, toY]: Point = [x, y]) {
  fireEvent.pointerDown(document.body, { clientX: x, clientY: y });
  fireEvent.pointerMove(document.body, { clientX: toX, clientY: toY });
  fireEvent.pointerUp(document.body);
}

test('the text tool writes where somebody has dragged or only clicked', () => {
  const drawText = vi.fn();
  const still = { drawText } as Partial<Still> as Still;
  const [onChosen, onWrite, onFinish, onCancel] = Array.from({ length: 4 }, () => vi.fn());
  render(<CaptureEditor still={still} isOver={false} {...{ onChosen, onWrite, onFinish, onCancel }} />);
  drag([100, 100], [500, 400]);
  // Chooses the tool anew for each text, because the editor puts it away when the field loses the
  // focus.
  const write = (words: string, from: Point, to?: Point) => {
    fireEvent.click(screen.getByRole('button', { name: '文字工具' }));
    drag(from, to);
    const field = screen.getByRole('textbox');
    expect(document.activeElement).toBe(field);
    fireEvent.change(field, { target: { value: words } });
    fireEvent.blur(field);
  };
  write('dragged', [200, 200], [300, 260]);
  write('clicked', [200, 200]);
  // The click is too near the corner for 120 by 48, so the area moves to x = 500 - 120 = 380 and y
  // = 400 - 48 = 352.
  write('in the corner', [495, 395]);
  expect(onWrite).toHaveBeenCalledTimes(3);
  expect(drawText.mock.calls).toEqual([
    ['dragged', { x: 200, y: 200, w: 100, h: 60 }],
    ['clicked', { x: 200, y: 188, w: 300, h: 48 }],
    ['in the corner', { x: 380, y: 352, w: 120, h: 48 }],
  ]);
});
