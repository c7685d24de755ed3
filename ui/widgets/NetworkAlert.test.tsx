import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NetworkAlert, type NetworkAlertProps } from './NetworkAlert';
import { Surroundings } from './Surroundings';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const list = 'api_chat_all_channel_list';
test.each<[NetworkAlertProps, string]>([
  [{ errorCode: 'connected_fail_try_again_later ' }, '服务连接已断开，稍后重试。30s'],
  [{ errorCode: 'socket_service_not_available' }, '服务连接失败重试'],
  [{ errorCode: 'chat_request_timeout', apiType: list }, '沟通列表请求超时，稍后重试。重试'],
  [{ errorCode: 'chat_request_timeout', apiType: list, displayTimeout: 2000 }, '沟通列表请求超时。'],
  [{ errorCode: 'address_book_request_update_fail' }, '通讯录更新失败。'],
  [{ errorCode: 'client_network_disconnect' }, '当前网络已断开，请检查您的网络设置。'],
  [{ errorCode: 'socket_login_info_invalid_login_again' }, '身份认证失效，请重新登录。重新登录'],
  [{ errorCode: 'client_registry_fail' }, ''],
])('%j reads %s', (props, said) => {
  render(<NetworkAlert {...props} />, { wrapper: Surroundings });
  expect(document.body.textContent).toBe(said);
});

test('who has failed by hand waits half a minute, and two quick clicks are one', () => {
  const onClick = vi.fn();
  render(<NetworkAlert errorCode="connected_fail_try_again_later " onClick={onClick} />, { wrapper: Surroundings });
  const button = screen.getByRole<HTMLButtonElement>('button');
  expect(button.disabled).toBe(true);
  act(() => vi.advanceTimersByTime(31_000));
  expect([button.disabled, button.textContent]).toEqual([false, '重试']);
  fireEvent.click(button);
  fireEvent.click(button);
  expect(onClick).toHaveBeenCalledTimes(1);
});

test('a banner that hid itself makes room for the next trouble', () => {
  const { rerender } = render(<NetworkAlert errorCode="address_book_request_update_fail" />);
  act(() => vi.advanceTimersByTime(2000));
  expect(document.body.textContent).toBe('');
  rerender(<NetworkAlert errorCode="client_network_disconnect" />);
  expect(document.body.textContent).toContain('当前网络已断开');
});
