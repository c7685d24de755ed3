/*
 * Renders one status after another and looks for the accessible name, which puts the desktop first
 * and leaves out a device whose status is neither 0 nor 1.
 */
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { DeviceOnlineStatus } from './DeviceOnlineStatus';
import { Surroundings } from './Surroundings';

test('on which devices somebody is online is said in words', () => {
  const show = (status: object) => (
    <Surroundings>
      <DeviceOnlineStatus {...status} />
    </Surroundings>
  );
  const { rerender } = render(show({ pcDeviceStatus: 1, mobileDeviceStatus: 0 }));
  screen.getByRole('img', { name: '电脑在线，手机离线' });
  rerender(show({ mobileDeviceStatus: 1 }));
  screen.getByRole('img', { name: '手机在线' });
  rerender(show({}));
  expect(screen.queryByRole('img')).toBeNull();
});
