/*
 * Takes the older form through a whole sign-in on a test platform: no input, a mistyped password
 * that is cleared, missing consent, a failing profile request and at last a choice among
 * enterprises. The steps build on what the form has kept from those before, so their order
 * matters. What the page tells the desktop is read from `memoryPage.sent`.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import { startPlatformForPage } from '../../../testing/pagePlatform';
import { Surroundings } from '../../widgets/Surroundings';
import { LegacyLoginContainer } from './LegacyLoginContainer';

// One test starts a platform and makes several requests, which may take longer than the usual
// limit.
vi.setConfig({ testTimeout: 20_000 });

test('the older form signs in, once its user has agreed and chosen an enterprise', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const platform = await startPlatformForPage({ people: 10 });
  const [{ login, password, enterprises }] = platform.accounts;
  // Both entries have to be there before `render`: the language is read once in the first render,
  // and the effect on mount is what should remove 'currentEnterprise'.
  localStorage.setItem('lang', 'en-US');
  localStorage.setItem('currentEnterprise', 'earlier');
  render(
    <Surroundings>
      <LegacyLoginContainer />
    </Surroundings>,
  );
  expect(memoryPage.sent).toContainEqual({ name: 'changeLocale', data: { lang: 'en-US' } });
  expect(localStorage.getItem('currentEnterprise')).toBeNull();

  const passwordField = screen.getByPlaceholderText('Please enter your Password');
  const enter = () => fireEvent.keyDown(passwordField, { key: 'Enter' });
  // The button that clears the field exists only after a focus, and the click on 'Delete' below
  // depends on it.
  fireEvent.focus(passwordField);
  enter();
  expect(screen.getByRole('alert').textContent).toBe('Please enter your Account and Password');
  // The account goes in before the password, because a change of the account replaces the whole
  // login, password included.
  fireEvent.change(screen.getByPlaceholderText('Please enter your Name or Email'), { target: { value: login } });
  fireEvent.change(passwordField, { target: { value: 'mistyped' } });
  fireEvent.click(screen.getByRole('button', { name: 'Delete' }));
  expect((passwordField as HTMLInputElement).value).toBe('');
  expect(screen.queryByRole('button', { name: 'Delete' })).toBeNull();

  fireEvent.change(passwordField, { target: { value: password } });
  enter();
  await screen.findByText('Please read and agree to the service agreement and privacy policy');
  fireEvent.click(screen.getByLabelText('I have read and agree to the'));
  // Fails a single profile request, so the same Enter succeeds when it is pressed again.
  await platform.control.misbehave('GET /oauth2.0/profile', { status: 500, times: 1 });
  enter();
  await screen.findByText('Login failed, please try again later');
  enter();
  fireEvent.click(await screen.findByRole('button', { name: enterprises[1].name }));
  await waitFor(() =>
    expect(memoryPage.sent).toContainEqual({
      name: 'signedIn',
      data: expect.objectContaining({ currentEnterprise: Number(enterprises[1].id) }),
    }),
  );
  await platform.close();
});
