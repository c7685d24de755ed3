import { screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';

test('every example can be drawn', async () => {
  const complaints = vi.spyOn(console, 'error').mockReturnValue();
  document.body.innerHTML = '<div id="root"></div>';
  await import('./Gallery');
  await screen.findByText('Chat Footers');
  const failures = complaints.mock.calls.map(call => call.join()).filter(text => text.includes('componentDidCatch'));
  expect(failures.filter(text => !text.includes('WhatCantBeDrawn'))).toEqual([]);
});
