import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory';
import { eventBus } from '../services/eventBus';
import { AouthorizationManager } from '../services/session';
import { Surroundings } from '../widgets/Surroundings';
import MainWindowRoot from './MainWindowRoot';

test('a session that was ended says why, once, and starts the program anew when that is read', async () => {
  AouthorizationManager.profile = { id: 7, last_name: '夏' };
  render(<MainWindowRoot />, { wrapper: Surroundings });
  act(() => eventBus.emit('forceSignOut', { message: 'deviceDisableMessage3' }));
  act(() => eventBus.emit('forceSignOut', { message: 'loginInformationInvalid' }));
  await screen.findByRole('dialog', { name: '当前设备被禁用，请联系管理员' });
  expect(memoryPage.sent.map(({ name }) => name)).not.toContain('forceSignOut');
  fireEvent.click(screen.getByRole('button', { name: '确定' }));
  expect(memoryPage.sent.at(-1)?.name).toBe('forceSignOut');
});
