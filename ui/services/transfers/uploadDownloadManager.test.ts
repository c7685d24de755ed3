import { beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import { type TransferTask, transferApps } from '../../../shared/records';
import { arrive, depart } from '../here';
import { DownloadTask, uploadDownloadManager as manager, UploadTask } from './uploadDownloadManager';

const { chat, drive } = transferApps;
const file = { name: 'a.pdf', size: 10, type: 'pdf', path: '/a.pdf' };
const tell = (task: TransferTask, change: Partial<TransferTask> = {}) =>
  memoryPage.emit('transferChanged', { ...task, ...change });
const told = (name: string) => memoryPage.sent.filter(one => one.name === name).map(({ data }) => data);

beforeEach(async () => {
  memoryPage.sent.length = 0;
  memoryPage.answer('getTransfers', () => []);
  arrive();
  await vi.waitFor(() => expect(told('getTransfers')).toHaveLength(1));
});

test('each kind of transfer is told under its own names, once for each state', () => {
  const names = [
    ...(['chat-upload-added', 'chat-progress', 'chat-upload-complete', 'chat-upload-failed'] as const),
    ...(['task-added', 'task-complete', 'task-failed', 'task-aborted'] as const),
    ...(['chat-download-complete', 'cloud-drive-upload-failed'] as const),
  ];
  const heard: string[] = [];
  const ends = names.map(name => manager.on(name, () => heard.push(name)));
  const live = (begin: (task: TransferTask) => unknown, task: TransferTask) => {
    heard.length = 0;
    begin(task);
    for (const state of ['waiting', 'start', 'doing', 'doing', 'fail', 'waiting', 'finish', 'finish'] as const)
      tell(task, { state });
    return heard.join(' ');
  };
  expect(live(manager.upload, UploadTask(file, chat, { volume: '1' }))).toBe(
    'chat-upload-added chat-progress chat-progress chat-upload-failed chat-upload-complete',
  );
  expect(live(manager.download, DownloadTask(file, chat, { volume: '1' }))).toBe(
    'task-added task-failed chat-download-complete task-complete',
  );
  expect(live(manager.upload, UploadTask(file, drive, { volume: '1' }))).toBe(
    'task-added cloud-drive-upload-failed task-complete',
  );
  expect(live(manager.download, DownloadTask(file, drive, { volume: '1' }))).toBe(
    'task-added task-failed task-complete',
  );
  for (const end of ends) end();
});

test('an upload that ends while nobody can send its message waits for somebody, also over a restart', async () => {
  const [now, before] = [UploadTask(file, chat, { volume: '1' }), UploadTask(file, chat, { volume: '1' })];
  memoryPage.answer('getTransfers', () => [{ ...before, state: 'finish' }]);
  arrive();
  await vi.waitFor(() => expect(manager.findTask(before.id)).toBeDefined());
  manager.upload(now);
  tell(now, { state: 'finish' });
  expect(told('uploadWasSent')).toEqual([]);
  const heard = vi.fn();
  manager.on('chat-upload-complete', ({ id }) => heard(id))();
  expect(heard.mock.calls).toEqual([[before.id], [now.id]]);
  expect(told('uploadWasSent')).toEqual([{ id: before.id }, { id: now.id }]);
});

test('files that were sent together are handed over in their order, and wait for none that has failed', () => {
  const heard: string[] = [];
  const end = manager.on('chat-upload-complete', ({ file }) => heard.push(file.name));
  const begin = (name: string, batch?: string) => {
    const task = UploadTask({ ...file, name }, chat, { volume: '1', batch });
    manager.upload(task);
    return task;
  };
  const [failing, large, small, last] = ['failing', 'large', 'small', 'last'].map(name => begin(name, 'one press'));
  tell(begin('another press'), { state: 'finish' });
  for (const task of [last, small]) tell(task, { state: 'finish' });
  expect(heard).toEqual(['another press']);
  expect(told('uploadWasSent')).toHaveLength(1);
  tell(large, { state: 'finish' });
  tell(failing, { state: 'fail' });
  expect(heard).toEqual(['another press', 'large', 'small', 'last']);
  end();
});

test('an upload that ends while the user is on the way into its enterprise is sent after the arrival', async () => {
  const task = { ...UploadTask(file, chat, { volume: '1' }), state: 'finish' } as const;
  const heard = vi.fn();
  const end = manager.on('chat-upload-complete', ({ id }) => heard(id));
  depart();
  tell(task);
  expect(heard).not.toHaveBeenCalled();
  expect(told('uploadWasSent')).toEqual([]);
  memoryPage.answer('getTransfers', () => [task]);
  arrive();
  await vi.waitFor(() => expect(heard.mock.calls).toEqual([[task.id]]));
  end();
});

test('a message’s newest transfer counts, and what has ended can be cleared away', () => {
  const [old, last] = [1, 2].map(creationDate => ({
    ...DownloadTask(file, chat, { volume: '1', msgId: 'm' }),
    creationDate,
  }));
  const sent = UploadTask(file, chat, { volume: '1' });
  for (const task of [old, last]) manager.download(task);
  manager.upload(sent);
  tell(old, { state: 'fail' });
  tell(sent, { state: 'fail' });
  expect(manager.findTaskByMsgId('m')).toMatchObject({ id: last.id, state: 'waiting' });
  manager.removeAll();
  expect(told('removeTransfer')).toEqual([{ id: old.id }]);
  memoryPage.emit('transferRemoved', { id: old.id });
  expect(manager.tasks.get().map(({ id }) => id)).toEqual([sent.id, last.id]);
});

test.each([
  [524288000, '500M'],
  [1073741824, '1G'],
  [1610612736, '1.5G'],
  [5000000, '4.76M'],
])('%i bytes are told as %s', (size, text) => {
  manager.upFileSizeMax = size;
  expect(manager.getUpFileSizeMaxStr()).toBe(text);
});
