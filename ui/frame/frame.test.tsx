import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import type { WindowProps } from '../../shared/records';
import pageDocument from '../index.html?raw';
import { AuthorizationManager, setSession } from '../services/session';
import '../signin'; // these two are ready when the window asks for them, however busy the machine is
import './MainWindowRoot';
import { themeColors } from '../theme';
import { AppRoot } from './AppRoot';
import { MenuLayer } from './MenuLayer';
import { useCopying } from './useCopying';
import { WindowControlBox } from './WindowControlBox';
import { WindowErrorBoundary } from './WindowErrorBoundary';

const open = (window: WindowProps | false) => memoryPage.answer('props', () => window);
const told = () => memoryPage.sent.map(message => message.name);
const logged = vi.spyOn(console, 'error');

beforeEach(() => void logged.mockReset().mockReturnValue());
afterEach(() => {
  cleanup();
  memoryPage.sent.length = 0;
});

test('a window shows the view of its type with its data, and another one once somebody has signed in', async () => {
  open({ type: 'main', props: { machineId: 'm', isSignedIn: false } });
  const { container } = render(<AppRoot />);
  expect(container.innerHTML).toBe(''); // until then the page's static loading view is seen
  expect(await screen.findByText('欢迎使用Tessaly')).toBeTruthy();
  expect(AuthorizationManager.profile).toBeUndefined();

  const profile = { id: 7, first_name: '林', last_name: '夏' };
  memoryPage.answer('config', () => ({ profile }));
  open({ type: 'main', props: { machineId: 'm', isSignedIn: true } });
  act(() => memoryPage.emit('startPage'));
  expect(await screen.findByRole('button', { name: '林夏' })).toBeTruthy();
  expect(AuthorizationManager).toMatchObject({ profile, udid: 'm' });
});

test('a window that is filled again has followed the user into another enterprise', async () => {
  setSession({ currentEnterprise: '3' });
  open({ type: 'complexMessageWindow', props: { machineId: 'm', type: 'extended/complex-message', content: {} } });
  render(<AppRoot />);
  await vi.waitFor(() => expect(told()).toContain('viewShown'), 20_000);
  localStorage.setItem('currentEnterprise', '4');
  act(() => memoryPage.emit('fillWindow', { content: {} }));
  expect(AuthorizationManager.currentEnterprise).toBe('4');
});

test.each([
  [{ type: 'settings', props: { machineId: 'm' } } as const, 0],
  [false as const, 1],
])('%j leaves the loading view', async (window, failures) => {
  open(window);
  const { container } = render(<AppRoot />);
  await act(() => new Promise(resolve => setTimeout(resolve, 20)));
  expect(container.innerHTML).toBe('');
  expect(logged).toHaveBeenCalledTimes(failures);
});

test.each([
  ['main', '最小化 最大化 关闭', '最小化 还原 关闭'],
  ['checkUpdate', '最小化 关闭'],
  ['intelligentAssistant', '关闭'],
  ['webAppSmallWindow', ''],
] as [WindowProps['type'], string, string?][])('the buttons of a %s window', async (type, buttons, afterwards) => {
  open({ type, props: { machineId: 'm' } });
  const labels = () => screen.queryAllByRole('button').map(button => button.getAttribute('aria-label'));
  render(<WindowControlBox />);
  await act(async () => {});
  expect(labels().join(' ')).toBe(buttons);
  if (!afterwards) return;
  fireEvent.click(screen.getAllByRole('button')[1] as HTMLElement);
  expect(labels().join(' ')).toBe(afterwards);
  expect(told().at(-1)).toBe('maximize');
  act(() => memoryPage.emit('unmaximize'));
  expect(labels().join(' ')).toBe(buttons);
});

function Broken(): never {
  throw new Error('broken view');
}

test('a view that fails leaves a menu that loads the page again', async () => {
  const { container } = render(
    <>
      <WindowErrorBoundary>
        <Broken />
      </WindowErrorBoundary>
      <MenuLayer />
    </>,
  );
  expect(logged.mock.calls.flat().join()).toContain('broken view');
  fireEvent.contextMenu(container.firstElementChild as Element);
  fireEvent.click(await screen.findByText('重新加载'));
  expect(told()).toEqual(['httpRequest', 'reloadPage']);
});

test('the document has the ground of the dark theme before the theme is there', () => {
  expect(pageDocument).toContain(`background: ${themeColors.dark['--ground']}`);
});

test('what is marked is copied without its pictures’ addresses, which tell where they lie', () => {
  renderHook(useCopying);
  render(
    <p>
      <b>Look:</b> <img src="/.file/home%2Fann%2Fa.png" alt="" />
    </p>,
  );
  const copied = (marked: Element) => {
    const setData = vi.fn();
    getSelection()?.selectAllChildren(marked);
    fireEvent(marked, Object.assign(new Event('copy', { bubbles: true }), { clipboardData: { setData } }));
    return setData.mock.calls;
  };
  const word = screen.getByText('Look:');
  expect(copied(word.parentElement as Element)).toEqual([['text/plain', 'Look: ']]);
  expect(copied(word)).toEqual([]); // the browser copies it
});
