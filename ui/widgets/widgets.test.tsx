import { act, fireEvent, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { expect, test, vi } from 'vitest';
import { EnterpriseIcon, EnterpriseSwitcher } from './EnterpriseSwitcher';
import { Face } from './Face';
import { GroupAvatar } from './GroupAvatar';
import { type SearchBox, SearchInput } from './SearchInput';

test.each([
  ['Acme (North) 2', 'A', 'e'],
  ['Beta（总部）', 'B', 'a'],
  ['(Sales) Wu', 'W', 'u'],
  ['(Temp)123', '3', '3'],
  ['王芳（财务部）12', '王', '芳'],
  ['(Li)', ')', ')'],
])('%s stands as %s for an enterprise and as %s for a person', (name, first, last) => {
  expect(render(<EnterpriseIcon enterprise={{ id: 1, name }} />).container.textContent).toBe(first);
  expect(render(<Face id="1" name={name} />).container.textContent).toBe(last);
});

test.each([
  [
    ['a', 'b', 'a'],
    ['place-left:丙', 'place-right:乙'],
  ],
  [
    ['a', 'b', 'c'],
    ['place-left:甲', 'place-right-top:乙', 'place-right-bottom:丙'],
  ],
  [[...'abcdefg'], ['place-left-top:甲', 'place-right-top:乙', 'place-left-bottom:丙', 'place-right-bottom:丁']],
  [[], []],
])('a group of %j', (ids, cells) => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const members = ids.map((id, at) => ({ id, name: '甲乙丙丁戊己庚'.charAt(at) }));
  const { container } = render(<GroupAvatar members={members} />);
  const drawn = [...container.querySelectorAll('svg')];
  expect(drawn.map(face => `${face.parentElement?.className}:${face.textContent}`)).toEqual(cells);
  warn.mockRestore();
});

test.each([
  [60, 3, ['c', 'more'], ['a', 'b']],
  [132, 3, ['c', 'a', 'b'], []],
  [132, 6, ['c', 'a', 'more'], ['b', 'd', 'e', 'f']],
  [180, 6, ['c', 'a', 'b', 'more'], ['d', 'e', 'f']],
  [208, 6, ['c', 'a', 'b', 'd', 'more'], ['e', 'f']],
])('%i pixels for %i enterprises', (width, count, tiles, listed) => {
  const enterprises = [...'abcdef'].slice(0, count).map((name, id) => ({ id, name }));
  const choose = vi.fn();
  const names = () =>
    screen.getAllByRole('button').map(button => button.getAttribute('aria-label') ?? button.textContent);
  render(<EnterpriseSwitcher {...{ enterprises, width }} currentEnterprise="2" didSelectedEnterprise={choose} />);
  expect(names().map(name => (name === '切换企业' ? 'more' : name))).toEqual(tiles);
  if (!listed.length) return;

  fireEvent.click(screen.getByRole('button', { name: '切换企业' }));
  // The text of a row is the letter on its tile and the name.
  expect(names().slice(tiles.length)).toEqual(listed.map(name => name + name));
  fireEvent.click(screen.getAllByRole('button').at(-1) as HTMLElement);
  expect(choose).toHaveBeenCalledWith(expect.objectContaining({ name: listed.at(-1) }));
  expect(names()).toHaveLength(tiles.length);

  const more = screen.getByRole('button', { name: '切换企业' });
  fireEvent.click(more);
  // What nobody has handled goes on to the window, which Escape hides.
  const isLeft = () => fireEvent.keyDown(more, { key: 'Escape' });
  expect([isLeft(), names().length, isLeft()]).toEqual([false, tiles.length, true]);
});

test('a double click on another enterprise leads there, and not back', () => {
  const choose = vi.fn();
  const bar = (current: string) => (
    <EnterpriseSwitcher
      enterprises={['a', 'b'].map(name => ({ id: name, name }))}
      width={60}
      currentEnterprise={current}
      didSelectedEnterprise={choose}
    />
  );
  const { rerender } = render(bar('a'));
  const press = (detail: number) => fireEvent.click(screen.getAllByRole('button')[1] as HTMLElement, { detail });
  press(1);
  rerender(bar('b'));
  press(2);
  expect(choose.mock.calls).toEqual([[{ id: 'b', name: 'b' }]]);
});

test('a cleared search field tells its new text before its clearing, and closes no pop-up around it', () => {
  const calls: string[] = [];
  const box = createRef<SearchBox>();
  render(
    // biome-ignore lint/a11y: a pop-up's page
    <div onClick={() => calls.push('page')}>
      <SearchInput
        setRef={box}
        onChange={text => calls.push(`text:${text}`)}
        onClearInput={() => calls.push('cleared')}
      />
    </div>,
  );
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: '搜索' });
  fireEvent.change(field, { target: { value: 'li' } });
  fireEvent.click(screen.getByRole('button', { name: '清除' }));
  expect([field.value, ...calls]).toEqual(['', 'text:li', 'text:', 'cleared']);
  fireEvent.input(field, { target: { value: "w'u" }, isComposing: true });
  fireEvent.input(field, { target: { value: 'wu' }, isComposing: true });
  fireEvent.compositionEnd(field);
  act(() => box.current?.clearInput());
  expect([field.value, ...calls.slice(3)]).toEqual(['', 'text:wu', 'text:', 'cleared']);
});
