import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import { transferApps } from '../../../shared/records';
import { DownloadTask, uploadDownloadManager } from '../../services/transfers';
import { Surroundings } from '../../widgets/Surroundings';
import { FileTransferButton } from './FileTransferButton';
import { FileTransferPanel } from './FileTransferPanel';

test('the list of transfers shows what a click has begun, whether it was open or not, until somebody writes', async () => {
  const file = { name: 'a.pdf', size: 1, type: '' };
  const download = () =>
    uploadDownloadManager.download(DownloadTask(file, transferApps.chat, { volume: 'c1', msgId: crypto.randomUUID() }));
  const page = (
    <>
      <button type="button" onClick={download} />
      <FileTransferButton />
      <input />
    </>
  );
  render(page, { wrapper: Surroundings });
  const click = async () => {
    await act(async () => void fireEvent.click(screen.getAllByRole('button')[0] as Element));
    await screen.findByRole('region', { name: '文件传输' });
  };
  await click();
  await click();
  expect(screen.getAllByText('a.pdf')).toHaveLength(2);
  fireEvent.input(screen.getByRole('textbox'));
  expect(screen.queryByRole('region')).toBeNull();
});

test('a file whose last byte is out doesn’t look arrived before the end', () => {
  const task = DownloadTask({ name: 'b.pdf', size: 1, type: '' }, transferApps.chat, { volume: 'c1' });
  render(<FileTransferPanel close={() => {}} />, { wrapper: Surroundings });
  act(() => memoryPage.emit('transferChanged', { ...task, state: 'doing', progress: 1 }));
  screen.getByText('100%');
  screen.getByText('下载中...');
});
