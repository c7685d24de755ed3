import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { GuardedPart } from './Guarded';
import { later } from './later';
import { Surroundings } from './Surroundings';

test('a part whose code can’t be had says so, and comes with the next attempt', async () => {
  let isOnline = false;
  const Part = later(
    async () => {
      if (!isOnline) throw new Error('offline');
      return ({ name }: { name: string }) => <p>{`${name} is here`}</p>;
    },
    ({ name }) => <p>{`${name} is on its way`}</p>,
  );
  const show = () =>
    render(
      <GuardedPart>
        <Part name="It" />
      </GuardedPart>,
      { wrapper: Surroundings },
    );
  show();
  expect(screen.getByText('It is on its way')).toBeTruthy();
  const retry = await screen.findByRole('button', { name: '重试' });
  isOnline = true;
  fireEvent.click(retry);
  await screen.findByText('It is here');
  cleanup();
  show();
  expect(screen.getByText('It is here')).toBeTruthy(); // at once
});
