/*
 * Follows avatars from the directory's version through download, storage and a failed image.
 * `memoryPage` answers in place of the desktop side, and downloads stay pending until
 * `finishDownloads` ends them, so a test can look at the state in between. `directory`, `fetched`
 * and `ends` are shared and emptied before each test.
 */
import 'fake-indexeddb/auto';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { arrive } from '../services/here';
import { setSession } from '../services/session';
import { Avatar } from './Avatar';

const clusters = [{ service_name: 'com.norvale.tilo', base_url: 'http://tilo.test' }];
const directory = new Map<string, string>();
const fetched: string[] = [];

/** The functions that end the waiting downloads. */
let ends: (() => void)[] = [];
const finishDownloads = () => {
  for (const end of ends.splice(0)) end();
};
/**
 * Cuts an address down to the stored file's name by dropping all up to the last `%2F` and all from
 * a `?` on.
 */
const pictures = () => [...document.querySelectorAll('img')].map(({ src }) => src.replace(/^.*%2F|\?.*$/g, ''));
const draw = (...ids: string[]) =>
  render(ids.map((userId, place) => <Avatar key={String(place)} userId={userId} username="夏" />));

beforeEach(() => {
  localStorage.setItem('userid', '7');
  localStorage.setItem('currentEnterprise', crypto.randomUUID());
  setSession({ profile: { id: 7, enterprises: [{ id: 1, name: 'Acme', clusters }] }, currentEnterprise: 1 });
  arrive();
  directory.clear();
  fetched.length = 0;
  ends = [];
  memoryPage.answer('dbQuery', request => {
    const { uids } = (request as { data: { uids: string[] } }).data;
    return uids.map(id => ({ id, update_time: directory.get(id) ?? null }));
  });
  memoryPage.answer('keepPicture', request => {
    const key = (request as { url: string }).url.replace('http://tilo.test/img/userhead/', '');
    // `push` returns the new length, so `copy` counts the downloads of all pictures together: a
    // test's second one ends in ` 2.png`.
    const copy = fetched.push(key);
    return new Promise(resolve => ends.push(() => resolve(`file:///c/${key} ${copy}.png`)));
  });
});

test('a long list fetches seven pictures at a time, and each of them once', async () => {
  directory.set('0', '170');
  draw('0', '0', ...'0123456789');
  await waitFor(() => expect(fetched).toHaveLength(7));
  expect(fetched[0]).toBe('0?170');
  // Ending the first seven lets the other three start, so each retry has to end downloads again.
  // Twelve avatars of ten people need ten downloads.
  await waitFor(() => {
    finishDownloads();
    expect(pictures()).toHaveLength(12);
  });
  expect(fetched).toHaveLength(10);
});

test('the next start shows the stored picture, and a newer one only when it has come', async () => {
  directory.set('5', '1');
  draw('5');
  await waitFor(() => expect(fetched).toEqual(['5?1']));
  finishDownloads();
  await waitFor(() => expect(pictures()).toEqual(['5%3F1%201.png']));
  cleanup();

  arrive();
  directory.set('5', '2');
  draw('5');
  await waitFor(() => expect(fetched).toEqual(['5?1', '5?2']));
  // Version 2 is still pending here, so the picture shown is the one stored before the new start.
  expect(pictures()).toEqual(['5%3F1%201.png']);
  finishDownloads();
  await waitFor(() => expect(pictures()).toEqual(['5%3F2%202.png']));
});

test('a file that was deleted is fetched once more, then the initial stands in', async () => {
  // The directory has no version for this id, hence the zeros in the file's name. The first error
  // leads to a second download, the second error to none.
  draw('5');
  for (const copy of [1, 2]) {
    await waitFor(() => expect(fetched).toHaveLength(copy));
    finishDownloads();
    await waitFor(() => expect(pictures()).toEqual([`5%3F0000000000000%20${copy}.png`]));
    fireEvent.error(document.querySelector('img') as Element);
  }
  await waitFor(() => expect(screen.getByRole('img').textContent).toBe('夏'));
  expect(fetched).toHaveLength(2);
});
