import { act, render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { Live, useLive } from './live';

const people = new Live<{ name: string }>();
const drawn: string[] = [];

function Name({ id }: { id: string }) {
  const name = useLive(people, id)?.name ?? '–';
  drawn.push(`${id} ${name}`);
  return name;
}
const show = (...ids: string[]) => ids.map((id, place) => <Name key={String(place)} id={id} />);

test('a change draws those alone who show its id, and none when nothing has changed', () => {
  const { rerender } = render(show('1', '2', '1'));
  const changes = (run: () => void) => {
    drawn.length = 0;
    act(run);
    return drawn.join();
  };
  const ann = { name: 'Ann' };
  expect(changes(() => people.set('1', ann))).toBe('1 Ann,1 Ann');
  expect(changes(() => people.set('1', ann))).toBe('');
  expect(changes(() => rerender(show('1', '1')))).toBe('1 Ann,1 Ann');
  expect(changes(() => people.set('2', ann))).toBe('');
  expect(changes(() => people.clear())).toBe('1 –,1 –');
});
