import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { applyTheme } from '../theme';
import * as icons from '.';

const { SettingsIcon } = icons;
const box = () => screen.getByTitle('settings');
/** The colour that the drawing has now. */
const paintOf = (path: Element) => getComputedStyle(path).stroke || getComputedStyle(path).fill;
const paint = () => paintOf(box().querySelector('path') as Element);

test('every icon is a drawing in the colour that it is given', () => {
  applyTheme('green');
  for (const [name, Icon] of Object.entries(icons)) {
    const { container } = render(<Icon color="--Ic08" />);
    const paths = [...container.querySelectorAll('path')];
    expect(paths.length, name).toBeGreaterThan(0);
    for (const path of paths) {
      expect(path.getAttribute('d'), name).not.toMatch(/NaN|undefined/);
      expect(paintOf(path), name).toBe('#09b35e');
    }
  }
});

test.each([
  [{}, { width: '100%', height: '100%', cursor: 'pointer' }],
  [
    { width: 12, height: '70%' },
    { width: '12px', height: '70%' },
  ],
  [{ isPointer: false }, { cursor: '' }],
  [
    { width: 12, style: { width: 20, cursor: 'help', lineHeight: 0 } },
    { width: '20px', cursor: 'help', lineHeight: '0' },
  ],
])('the box of %o', (props, style) => {
  render(<SettingsIcon title="settings" {...props} />);
  expect(box().style).toMatchObject(style);
});

test('an icon takes the colour of a new theme at once', () => {
  applyTheme('light');
  render(<SettingsIcon title="settings" color="--Ic03" />);
  expect(paint()).toBe('#1a1a1a');
  applyTheme('dark');
  expect(paint()).toBe('#e6e6e6');
});

test('without a colour there is nothing to see, but still something to click', () => {
  const onClick = vi.fn();
  render(<SettingsIcon title="settings" onClick={onClick} />);
  expect(paint()).toBe('');
  fireEvent.click(box());
  expect(onClick).toHaveBeenCalledOnce();
});
