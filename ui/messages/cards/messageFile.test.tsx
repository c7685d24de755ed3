import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import { type Message, messageSendState, type TransferTask } from '../../../shared/records';
import { setMyLocalTenantConfig, setSession } from '../../services/session';
import { FileCard } from './FileCard';

/** The files that exist on the disk. */
let files: string[];
const began = () => memoryPage.sent.filter(({ name }) => name === 'startTransfer').map(({ data }) => data);
beforeEach(() => {
  files = [];
  memoryPage.sent.length = 0;
  memoryPage.answer('pathFacts', path =>
    files.includes(path as string) ? { isFile: true, isFolder: false, size: 1 } : undefined,
  );
  setSession({ profile: { id: 7 }, currentEnterprise: 12 } as never);
  setMyLocalTenantConfig('downloadDir', '/home');
  return cleanup;
});

const message = {
  ...{ id: 'm1', channel: 'c1', type: 'file/regular-file', sendState: messageSendState.SUCCESSFUL },
  ...{ creationDate: Date.now(), content: { name: 'a.pdf', size: 12, media: '/a.pdf' } },
} as unknown as Message<'file/regular-file'>;
const offered = () => screen.queryByTitle('下载') !== null;
const lookAgain = () => act(async () => void dispatchEvent(new Event('focus')));

test('a file that was deleted is offered again, also one that was fetched just now, and shown once it is back', async () => {
  render(<FileCard message={message} place="quote" />);
  fireEvent.click(screen.getByTitle('下载'));
  const [task] = began() as TransferTask[];
  files = [`${task.metadata.dir}/a.pdf`];
  await act(async () => memoryPage.emit('transferChanged', { ...task, state: 'finish', savedFileName: 'a.pdf' }));
  expect(offered()).toBe(false);
  const [file] = files.splice(0);
  await lookAgain();
  await waitFor(() => expect(offered()).toBe(true));
  files = [file];
  await lookAgain();
  await waitFor(() => expect(offered()).toBe(false));
});
