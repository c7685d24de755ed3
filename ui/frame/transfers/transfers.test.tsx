import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { transferApps } from '../../../shared/records';
import { eventBus } from '../../services/eventBus';
import { DownloadTask, uploadDownloadManager } from '../../services/transfers';
import { Surroundings } from '../../widgets/Surroundings';
import { FileTransferButton } from './FileTransferButton';

test('the list of transfers shows what a click has begun, whether it was open or not', async () => {
  const file = { name: 'a.pdf', size: 1, type: '' };
  const download = () =>
    uploadDownloadManager.download(DownloadTask(file, transferApps.chat, { volume: 'c1', msgId: crypto.randomUUID() }));
  render(<button type="button" onClick={download} />);
  render(<FileTransferButton />, { wrapper: Surroundings });
  const click = async () => {
    await act(async () => {
      fireEvent.click(screen.getAllByRole('button')[0] as Element);
      eventBus.emit('wrapBoxOnClick', { timeStamp: performance.now() + 1 }); // as the frame does
    });
    await screen.findByRole('region', { name: '文件传输' });
  };
  await click();
  await click();
  expect(screen.getAllByText('a.pdf')).toHaveLength(2);
});
