/*
 * Runs `useNamesakes` on four people with scripted database answers. The two Wus in Sales need
 * their accounts; the third is the only Wu in Design, as the other person there is called Li, so
 * the department is enough. Li shares the name with nobody and gets no entry.
 */
import { renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import { useNamesakes } from './namesakes';

test('namesakes are told apart by their department, and where that is the same by their account', async () => {
  const people = ['Sales', 'Sales', 'Design', 'Design'].map((org_id, index) => ({
    id: `${index}`,
    code: `wu${index}`,
    org_id,
  }));
  const answers: Record<string, unknown> = {
    findContactsByIds: people.map(person => ({ ...person, name: 'Wu' })),
    findAllDepts: ['Sales', 'Design'].map(name => ({ id: name, name })),
  };
  memoryPage.answer('dbQuery', query => answers[(query as { method: string }).method]);
  const members = ['Wu', 'Wu', 'Wu', 'Li'].map((display, index) => ({ id: `${index}`, display }));
  const { result } = renderHook(() => useNamesakes(members));
  await expect
    .poll(() => [...result.current])
    .toEqual([
      ['0', 'wu0'],
      ['1', 'wu1'],
      ['2', 'Design'],
    ]);
});
