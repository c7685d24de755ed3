import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { Message } from '../../../shared/records';
import { Surroundings } from '../../widgets/Surroundings';
import { ChatImageWindow } from './ChatImageWindow';
import { ImagePreviewWindow } from './ImagePreviewWindow';
import { VideoPlayerWindow } from './VideoPlayerWindow';

const size = { windowWidth: 720, windowHeight: 640 };
const shown = () => decodeURIComponent(document.querySelector('.picture-viewer img')?.getAttribute('src') ?? '');
const button = (name: string) => screen.queryByRole<HTMLButtonElement>('button', { name });

/** Presses a key at a time, in milliseconds since the page was created. */
function press(key: string, timeStamp: number) {
  const event = new KeyboardEvent('keydown', { key });
  Object.defineProperty(event, 'timeStamp', { value: timeStamp });
  fireEvent(window, event);
}

test('pictures by their addresses: a held arrow leafs twice a second, and Escape closes', async () => {
  const list = ['a', 'b', 'c'].map(name => ({ url: `http://pictures.test/${name}.png`, name, width: 4, height: 3 }));
  const input = { ...size, list, defaultShowUrl: 'http://pictures.test/b.png' };
  const view = (more: object) => (
    <Surroundings>
      <ImagePreviewWindow input={{ ...input, ...more }} />
    </Surroundings>
  );
  const { rerender } = render(view({}));
  expect([shown(), button('下载'), button('复制')]).toEqual([list[1]?.url, null, null]);
  press('ArrowRight', 1000);
  press('ArrowLeft', 1400);
  expect([shown(), button('下一张')?.disabled]).toEqual([list[2]?.url, true]);
  press('ArrowRight', 1500);
  await screen.findByText('已是最后一张');
  press('Escape', 1600);
  expect(memoryPage.sent.at(-1)?.name).toBe('close');

  rerender(view({ showDownIcon: true }));
  fireEvent.click(button('复制') as HTMLButtonElement); // a picture that is only on a server isn't downloaded to copy it
  await screen.findByText('本地文件不存在，请检查');
});

test('an old picture of a conversation stands among its neighbours, without those that were taken back', async () => {
  const pictures = Array.from({ length: 700 }, (_, n) => ({
    ...{ id: `p${n}`, type: 'media/image', channel: 'c', creationDate: n, from: { user: '1' }, isRecalled: n === 101 },
    ...{ localPath: `/pictures/${n}.png`, content: { name: `${n}.png`, raw: { width: 4, height: 3 } } },
  })) as unknown as Message[];
  memoryPage.answer('dbQuery', request => {
    const { limit, cursor } = (request as { data: { limit: number; cursor?: string } }).data;
    const end = cursor ? pictures.findIndex(({ id }) => id === cursor) : pictures.length;
    return pictures.slice(Math.max(0, end - limit), end);
  });
  render(
    <Surroundings>
      <ChatImageWindow input={{ ...size, url: '', name: '', list: [], message: pictures[100] }} />
    </Surroundings>,
  );
  expect(shown()).toContain('/100.png');
  await expect.poll(() => button('下一张')?.disabled).toBe(false);
  fireEvent.click(button('下一张') as HTMLButtonElement);
  expect(shown()).toContain('/102.png');
  fireEvent.click(button('上一张') as HTMLButtonElement);
  fireEvent.click(button('上一张') as HTMLButtonElement);
  expect(shown()).toContain('/99.png');
  act(() => memoryPage.emit('recalled', ['p99']));
  screen.getByText('该消息已被撤回');
  expect([shown(), button('下载')]).toEqual(['', null]);
  fireEvent.click(button('上一张') as HTMLButtonElement);
  expect(shown()).toContain('/98.png');
});

test.each([
  ['is there, but can’t be drawn', true, '用其他程序打开'],
  ['is gone', false, '重试'],
])('a picture whose file %s offers what helps', async (_what, isThere, offered) => {
  memoryPage.answer('pathFacts', () => (isThere ? { isFolder: false } : undefined));
  const message = { id: 'p', type: 'media/image', channel: 'c', localPath: '/p.png', content: { name: 'p.png' } };
  render(
    <Surroundings>
      <ChatImageWindow input={{ ...size, url: '', name: '', list: [], message: message as unknown as Message }} />
    </Surroundings>,
  );
  fireEvent.error(document.querySelector('.picture-viewer img') as Element);
  await expect.poll(() => screen.getByRole('alert').querySelector('button')?.textContent).toBe(offered);
});

test('a video that this browser can’t show goes to another program, and the next one plays', () => {
  const view = (localPath: string) => (
    <Surroundings>
      <VideoPlayerWindow input={{ id: localPath, localPath } as never} />
    </Surroundings>
  );
  const { container, rerender } = render(view('/a.mp4'));
  expect(document.activeElement).toBe(container.querySelector('video')); // so that keys can start and wind it
  // Only the sound can be played.
  fireEvent(container.querySelector('video') as HTMLVideoElement, new Event('loadedmetadata'));
  fireEvent.click(button('用其他程序打开') as HTMLButtonElement);
  expect(memoryPage.sent.at(-1)).toEqual({ name: 'openFile', data: { fullPath: '/a.mp4' } });
  rerender(view('/b.mp4'));
  expect(container.querySelector('video')?.src).toContain('b.mp4');
  act(() => memoryPage.emit('recalled', ['/b.mp4']));
  expect(container.querySelector('video')).toBeNull();
});
