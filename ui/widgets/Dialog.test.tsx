import { fireEvent, render, screen } from '@testing-library/react';
import { Button, Checkbox, Input } from 'antd';
import { expect, test, vi } from 'vitest';
import { AlertView } from './AlertView';
import { DialogBox } from './DialogBox';
import { Surroundings } from './Surroundings';

const doNothing = () => {};
const focused = () => document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.textContent;
const box = (content: React.ReactNode) => (
  <DialogBox title="Send" confirmTitle="Send" onConfirm={doNothing} onClose={doNothing}>
    {content}
  </DialogBox>
);
const alert = { isOpen: true, title: 'Delete?', cancelTitle: 'Keep', confirmTitle: 'Delete' };

test.each([
  ['its field', box(<Input aria-label="Name" />), 'Name'],
  [
    'its field where something has gone to a button before',
    box([<Button key="1" autoFocus />, <Input key="2" aria-label="Name" />]),
    'Name',
  ],
  ['its main button without one', box(<Checkbox aria-label="Tick" />), 'Send'],
  ['the main button of a question', <AlertView key="" {...alert} />, 'Delete'],
  ['the other button where that one destroys something', <AlertView key="" {...alert} danger />, 'Keep'],
])('the keyboard begins at %s, and is there again after a click beside it', async (_, dialog, start) => {
  render(dialog);
  await expect.poll(focused).toBe(start);
  const around = screen.getByRole('dialog').parentElement as HTMLElement;
  (document.activeElement as HTMLElement).blur();
  fireEvent.click(around);
  await expect.poll(focused).toBe(start);
});

test('what is loaded later gets the keyboard, unless somebody has pressed something by then', async () => {
  const { rerender } = render(box('Loading'));
  await expect.poll(focused).toBe('Send');
  rerender(box(<Input aria-label="Name" />));
  await expect.poll(focused).toBe('Name');
  fireEvent.keyDown(screen.getByLabelText('Name'), { key: 'Tab' });
  screen.getByRole('button', { name: 'Send' }).focus();
  rerender(box([<Input key="1" aria-label="First" />, <Input key="2" aria-label="Name" />]));
  await new Promise(resolve => setTimeout(resolve, 20));
  expect(focused()).toBe('Send');
});

test('what is selected as “all” is the dialog, or what stands in its field', () => {
  render(box(<Input aria-label="Name" />));
  const selectAll = (element: Element) => fireEvent.keyDown(element, { keyCode: 65, ctrlKey: true });
  expect(selectAll(screen.getByLabelText('Name'))).toBe(true);
  expect(selectAll(screen.getByRole('button', { name: 'Send' }))).toBe(false);
  expect(getSelection()?.anchorNode).toBe(screen.getByRole('dialog'));
});

test('what has opened a dialog doesn’t answer it: neither a double click’s second half nor a key that is still held', () => {
  const answer = vi.fn();
  fireEvent.click(document.body, { detail: 1 });
  render(
    <DialogBox title="Send" onConfirm={answer} onClose={answer}>
      Sure?
    </DialogBox>,
  );
  const button = document.querySelector('.ant-btn-primary') as HTMLElement;
  const around = screen.getByRole('dialog').parentElement as HTMLElement;
  for (const place of [button, around]) fireEvent.click(place, { detail: 2 });
  expect(fireEvent.mouseDown(screen.getByText('Sure?'), { detail: 2 })).toBe(false); // it would mark a word
  expect(fireEvent.keyDown(button, { key: 'Enter', repeat: true })).toBe(false);
  expect(answer).not.toHaveBeenCalled();
  fireEvent.click(button, { detail: 1 });
  fireEvent.click(button, { detail: 2 });
  expect(answer).toHaveBeenCalledTimes(2);
});

test('a dialog that is closing answers nothing more, however quickly somebody presses again', () => {
  const answer = vi.fn();
  const view = render(<AlertView {...alert} onConfirm={answer} />);
  const button = screen.getByRole('button', { name: 'Delete' });
  fireEvent.click(button);
  view.rerender(<AlertView {...alert} onConfirm={answer} isOpen={false} />);
  expect(button.isConnected).toBe(true);
  fireEvent.click(button);
  expect(answer).toHaveBeenCalledTimes(1);
});

test('a double click on a button that opens something leaves it open', () => {
  const toggle = vi.fn();
  const button = (
    <button type="button" aria-expanded={false} onClick={toggle}>
      More
    </button>
  );
  render(<Surroundings>{button}</Surroundings>);
  for (const detail of [1, 2, 1]) fireEvent.click(screen.getByText('More'), { detail });
  expect(toggle).toHaveBeenCalledTimes(2);
});

test('Enter in a field doesn’t go on to what is below the dialog', () => {
  render(box(<Input aria-label="Name" />));
  expect(fireEvent.keyDown(screen.getByLabelText('Name'), { key: 'Enter' })).toBe(false);
});

test('what Tab doesn’t reach gives the keyboard back, a marked text keeps it', async () => {
  render(
    box(
      <>
        <Input aria-label="Name" />
        <Button tabIndex={-1}>Row</Button>
        <p tabIndex={-1}>To be copied</p>
      </>,
    ),
  );
  const press = (element: HTMLElement) => {
    element.focus();
    fireEvent.click(element);
  };
  press(screen.getByRole('button', { name: 'Row' }));
  await expect.poll(focused).toBe('Name');
  const text = screen.getByText('To be copied');
  getSelection()?.selectAllChildren(text);
  press(text);
  await new Promise(resolve => setTimeout(resolve, 20));
  expect(document.activeElement).toBe(text);
});
