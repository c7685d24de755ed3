import { beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import {
  type ChannelListItem,
  type Message,
  type SocketRequest,
  type TransferTask,
  transferApps,
} from '../../../shared/records';
import { arrive } from '../../services/here';
import { setSession } from '../../services/session';
import { Toast } from '../../services/toast';
import { UploadTask, uploadDownloadManager } from '../../services/transfers';
import { RootStore } from '..';
import { deleteMsg } from './messageActions';
import { followTransfers, reuploadMsg } from './uploads';

const file = { name: 'plan.pdf', size: 10, type: '', path: '/home/li/plan.pdf' };
const held = () => RootStore.getState().chat.msgList;
const tell = (task: TransferTask, change: Partial<TransferTask>) =>
  memoryPage.emit('transferChanged', { ...task, ...change });
/** What went to the server, each with its conversation. */
const sent = () =>
  memoryPage.sent.flatMap(({ name, data }) => {
    const { action, body } = (data ?? {}) as SocketRequest;
    return name === 'sendToChat' ? [[action.path?.split('/')[2], body]] : [];
  });

beforeEach(() => {
  setSession({ profile: { id: 7 } });
  RootStore.dispatch({ type: 'RESET' });
  RootStore.dispatch({ type: 'CHANGE_LINK', socketStatus: 'connected', socketError: 'none' });
  memoryPage.answer('dbQuery', () => []);
  memoryPage.answer('sendToChat', () => ({ action: { status: 204 } }));
  open('a');
  memoryPage.sent.length = 0;
  return RootStore.dispatch(followTransfers());
});
const open = (id: string) =>
  RootStore.dispatch({ type: 'OPEN_CHANNEL', activeChannel: { id, type: 'GROUP' } as ChannelListItem });

test.each<[Partial<TransferTask['metadata']>, object]>([
  [{ fileType: 'file' }, { type: 'file/regular-file', name: 'plan.pdf', size: 10, category: 'PDF', media: '/m' }],
  [
    { width: 4, height: 3 },
    { type: 'media/image', raw: { width: 4, height: 3, size: 10, media: '/m' } },
  ],
  [
    { fileType: 'video', width: 4, height: 3, duration: 9, coverFileName: 'c.jpeg' },
    { type: 'media/video', duration: 9, cover: 'c.jpeg', thumbnail: { media: '/m', width: 4, height: 3 } },
  ],
])('an upload with %o shows at once, and is sent to where it was begun', async (metadata, message) => {
  RootStore.dispatch({ type: 'UPDATE_CHANNELS', channelList: [{ id: 'a', type: 'GROUP' } as ChannelListItem] });
  const task = UploadTask(file, transferApps.chat, { volume: 'a', ...metadata });
  uploadDownloadManager.upload(task);
  expect(held()).toMatchObject([{ id: task.id, sendState: 'msg_uploading', localPath: file.path }]);
  open('b');
  tell(task, { state: 'finish', uploadInfo: { name: 'plan.pdf', path: '/m' } });
  await expect.poll(sent).toMatchObject([['a', { ...message, uploadId: task.id, channelType: 'GROUP' }]]);
  expect(held()).toEqual([]);
});

test.each(['doing', 'finish'] as const)(
  'the page before this one has sent the message of an upload, which is now %s: it goes out no second time',
  async state => {
    const task = UploadTask(file, transferApps.chat, { volume: 'a', fileType: 'file' });
    const copy = { id: 'm1', channel: 'a', type: 'file/regular-file', from: { user: '7' }, creationDate: Date.now() };
    const body = { a: [{ ...copy, content: { name: 'plan.pdf', uploadId: task.id } }] };
    memoryPage.answer('queryChat', () => ({ action: { status: 200 }, body }));
    memoryPage.answer('getTransfers', () => [{ ...task, state }]);
    arrive();
    open('a');
    RootStore.dispatch({ type: 'CHANGE_LINK', socketStatus: 'connected', socketError: 'none' });
    await expect.poll(() => uploadDownloadManager.findTask(task.id)).toBeDefined();
    tell(task, { state: 'finish' });
    await expect.poll(held).toMatchObject([{ id: 'm1', sendState: 'msg_successful' }]);
    expect(sent()).toEqual([]);
    memoryPage.answer('getTransfers', () => []);
  },
);

test('nor does the message of an upload that has to begin anew', async () => {
  const task = UploadTask(file, transferApps.chat, { volume: 'a', fileType: 'file' });
  const said = { id: 'm1', channel: 'a', type: 'file/regular-file', from: { user: '7' }, creationDate: Date.now() };
  const body = { a: [{ ...said, content: { name: 'plan.pdf', uploadId: task.id } }] };
  memoryPage.answer('queryChat', () => ({ action: { status: 200 }, body }));
  memoryPage.answer('pathFacts', () => ({ isFile: true, isFolder: false, size: 10 }));
  const message = {
    ...said,
    id: task.id,
    content: { name: 'plan.pdf' },
    localPath: file.path,
    sendState: 'msg_uploading',
  };
  RootStore.dispatch({ type: 'LOAD_FIRST_MSGS', msgList: [message as Message] });
  await RootStore.dispatch(reuploadMsg(message as Message));
  tell(task, { state: 'finish' });
  await expect.poll(held).toMatchObject([{ id: 'm1', sendState: 'msg_successful' }]);
  expect(sent()).toEqual([]);
});

test('an interruption is told once, however often the upload tries to go on by itself', () => {
  const told = vi.spyOn(Toast, 'showError');
  const task = UploadTask(file, transferApps.chat, { volume: 'a', fileType: 'file' });
  uploadDownloadManager.upload(task);
  const error = 'unreachable';
  for (const state of ['fail', 'waiting', 'doing', 'fail'] as const) tell(task, { state, error });
  expect(told).toHaveBeenCalledTimes(1);
  expect(held()).toMatchObject([{ sendState: 'msg_upload_error' }]);

  // Otherwise the file would be sent after its message was deleted.
  void RootStore.dispatch(deleteMsg(held()[0]));
  expect(memoryPage.sent).toContainEqual(expect.objectContaining({ name: 'abortTransfer', data: { id: task.id } }));
});

test('a failed upload can be tried again, one that is given up leaves no message', async () => {
  const task = UploadTask(file, transferApps.chat, { volume: 'a', fileType: 'file' });
  uploadDownloadManager.upload(task);
  tell(task, { state: 'fail', error: 'refused' });
  expect(held()).toMatchObject([{ sendState: 'msg_upload_error' }]);

  memoryPage.answer('pathFacts', () => undefined);
  await RootStore.dispatch(reuploadMsg(held()[0]));
  expect(held()).toMatchObject([{ sendState: 'msg_upload_error' }]);
  memoryPage.answer('pathFacts', () => ({ isFile: true, isFolder: false, size: 10 }));
  await RootStore.dispatch(reuploadMsg(held()[0]));
  expect(held()).toMatchObject([{ sendState: 'msg_uploading' }]);
  const started = memoryPage.sent.filter(({ name }) => name === 'startTransfer');
  expect(started).toMatchObject([{ data: { id: task.id } }, { data: { id: task.id, file: { path: file.path } } }]);

  tell(task, { state: 'abort' });
  expect(held()).toEqual([]);
});

test('a message learns where its file lies, and that it is gone', () => {
  const message = { id: 'm1', channel: 'a', type: 'file/regular-file', content: {}, from: { user: '8' } } as never;
  RootStore.dispatch({ type: 'LOAD_FIRST_MSGS', msgList: [message] });
  const task = {
    ...UploadTask(file, transferApps.chat, { volume: 'a', msgId: 'm1', dir: '/got' }),
    type: 'download' as const,
  };
  tell(task, { state: 'finish', savedFileName: 'plan(2).pdf' });
  expect(held()[0].localPath).toBe('/got/plan(2).pdf');
  uploadDownloadManager.updateMsgLocalPath('m1');
  expect(held()[0].localPath).toBeUndefined();
});
