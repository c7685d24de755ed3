import { expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { RootStore } from '.';
import { checkSocketStatus } from './linkActions';

test('what the back end finds out is reported without what opens the session', async () => {
  await RootStore.dispatch(checkSocketStatus());
  const errorInfo = { errDes: 'no link', res: { status: 403, refresh_token: 'secret' } };
  memoryPage.emit('onlineLog', { errorUrl: 'link', errorInfo });
  const sent = () => memoryPage.sent.flatMap(({ name, data }) => (name === 'httpRequest' ? [data] : []));
  await expect.poll(sent).toHaveLength(1);
  const { errorData } = JSON.parse((sent()[0] as { body: string }).body);
  expect(JSON.parse(errorData[0].errorInfo)).toEqual({ errDes: 'no link', res: { status: 403 } });
});
