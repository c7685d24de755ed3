/*
 * Renders an alert inside a clickable page and checks which presses reach its owner, who alone can
 * close it through `isOpen`.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { AlertView } from './AlertView';

test('the dialog leaves its closing to its owner, and no click in it reaches the page below', () => {
  const onCancel = vi.fn();
  const onConfirm = vi.fn();
  const pageClicked = vi.fn();
  const view = (isOpen: boolean, confirmLoading = false) => (
    // biome-ignore lint/a11y: the page below
    <div onClick={pageClicked}>
      <AlertView
        {...{ isOpen, confirmLoading, onCancel, onConfirm }}
        title="Leave?"
        cancelTitle="Stay"
        confirmTitle="Leave"
      />
    </div>
  );
  const { rerender } = render(view(true));
  const dialog = screen.getByRole('dialog', { name: 'Leave?' });
  fireEvent.mouseDown(dialog.parentElement as HTMLElement);
  fireEvent.click(dialog.parentElement as HTMLElement);
  expect(onCancel).not.toHaveBeenCalled();

  // Without an `onEscape`, Escape clicks the cancel button, and `onCancel` runs through that
  // click.
  fireEvent.keyDown(dialog, { key: 'Escape', keyCode: 27 });
  fireEvent.click(screen.getByRole('button', { name: 'Leave' }));
  expect(onCancel).toHaveBeenCalledTimes(1);
  expect(onConfirm.mock.calls[0]?.[0]).toMatchObject({ type: 'click', defaultPrevented: true });
  // React passes events from a portal on to its React parents, so a click in the dialog would
  // arrive here unless stopped.
  expect(pageClicked).not.toHaveBeenCalled();
  expect(screen.getByRole('dialog')).toBeTruthy();

  // Loading disables the cancel button, so the click that Escape makes on it does nothing and the
  // count stays at 1.
  rerender(view(true, true));
  fireEvent.keyDown(dialog, { key: 'Escape', keyCode: 27 });
  expect(onCancel).toHaveBeenCalledTimes(1);
});
