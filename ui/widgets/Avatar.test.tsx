import 'fake-indexeddb/auto';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../desktop/page/memory';
import { ImageCache } from '../services/pictures';
import { setSession } from '../services/session/state';
import { Avatar } from './Avatar';

const clusters = [{ service_name: 'com.norvale.tilo', base_url: 'http://tilo.test' }];
const directory = new Map<string, string>();
const fetched: string[] = [];
let finish: (() => void)[] = [];

/** Every download waits until it is told to end. */
async function finishDownloads() {
  await act(async () => {
    for (const end of finish.splice(0)) end();
    await new Promise(resolve => setTimeout(resolve, 20));
  });
}
const pictures = () =>
  screen.queryAllByRole<HTMLImageElement>('img').map(({ src }) => src.replace(/^.*%2F|\?.*$/g, ''));
const draw = (...ids: string[]) =>
  render(ids.map((userId, place) => <Avatar key={String(place)} userId={userId} username="夏" />));

afterEach(cleanup);
beforeEach(() => {
  localStorage.setItem('userid', '7');
  localStorage.setItem('currentEnterprise', crypto.randomUUID());
  setSession({ profile: { id: 7, enterprises: [{ id: 1, name: 'Acme', clusters }] }, currentEnterprise: 1 });
  ImageCache.reInitData();
  directory.clear();
  fetched.length = 0;
  finish = [];
  memoryPage.answer('db_query', request => {
    const { uids } = (request as { data: { uids: string[] } }).data;
    return uids.map(id => ({ id, update_time: directory.get(id) ?? null }));
  });
  memoryPage.answer('download', request => {
    const { url } = request as { url: string };
    fetched.push(url.replace('http://tilo.test/img/userhead/', ''));
    return new Promise(resolve =>
      finish.push(() => resolve(`file:///c/${fetched.length}/${url.split('/').at(-1)}.png`)),
    );
  });
});

test('a long list fetches seven pictures at a time, and each of them once', async () => {
  const ids = Array.from({ length: 10 }, (_, i) => `${i}`);
  directory.set('0', '170');
  draw('0', '0', ...ids);
  await waitFor(() => expect(fetched).toHaveLength(7));
  expect(fetched[0]).toBe('0?170');
  await finishDownloads();
  expect(fetched).toHaveLength(10);
  await finishDownloads();
  await waitFor(() => expect(pictures()).toHaveLength(12));
});

test('the next start shows the stored picture, and a newer one only when it has come', async () => {
  directory.set('5', '1');
  draw('5');
  await waitFor(() => expect(fetched).toEqual(['5?1']));
  await finishDownloads();
  cleanup();

  ImageCache.reInitData();
  directory.set('5', '2');
  draw('5');
  await waitFor(() => expect(fetched).toEqual(['5?1', '5?2']));
  const before = pictures();
  await finishDownloads();
  expect([before, pictures()]).toEqual([['5%3F1.png'], ['5%3F2.png']]);
});

test('a file that was deleted is fetched once more, then the initial stands in', async () => {
  draw('5');
  await waitFor(() => expect(finish).toHaveLength(1));
  for (const attempt of [1, 2]) {
    await finishDownloads();
    expect(fetched).toHaveLength(attempt);
    fireEvent.error(screen.getByRole('img'));
    await act(() => vi.waitFor(() => expect(finish).toHaveLength(2 - attempt)));
  }
  expect(screen.getByRole('img').textContent).toBe('夏');
});
