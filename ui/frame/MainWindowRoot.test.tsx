import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory';
import { eventBus } from '../services/eventBus';
import { AouthorizationManager } from '../services/session';
import { Surroundings } from '../widgets/Surroundings';
import MainWindowRoot from './MainWindowRoot';

const service = (name: string) => ({ service_name: `com.norvale.${name}`, base_url: `http://${name}.test` });
afterEach(cleanup);

test('the window names the enterprise that the user is in now', async () => {
  const enterprises = [
    { id: 3, name: 'Norvale', clusters: [] },
    { id: '4', name: 'Reedmere', clusters: ['tilo', 'ravo.chat'].map(service) },
  ];
  AouthorizationManager.setSession({ profile: { id: 7, enterprise: enterprises[0], enterprises } });
  render(<MainWindowRoot />, { wrapper: Surroundings });
  expect(screen.getByText('Norvale')).toBeTruthy();
  await act(() => AouthorizationManager.changeCurrentEnterprise(enterprises[1]));
  expect(screen.getByText('Reedmere')).toBeTruthy();
});

test('a session that was ended says why, once, and starts the program anew when that is read', async () => {
  AouthorizationManager.setSession({ profile: { id: 7, last_name: '夏' } });
  render(<MainWindowRoot />, { wrapper: Surroundings });
  act(() => eventBus.emit('forceSignOut', { message: 'deviceDisableMessage3' }));
  act(() => eventBus.emit('forceSignOut', { message: 'loginInformationInvalid' }));
  await screen.findByRole('dialog', { name: '当前设备被禁用，请联系管理员' });
  expect(memoryPage.sent.map(({ name }) => name)).not.toContain('forceSignOut');
  fireEvent.click(screen.getByRole('button', { name: '确定' }));
  expect(memoryPage.sent.at(-1)?.name).toBe('forceSignOut');
});
