import { afterEach, expect, test, vi } from 'vitest';
import type { ChannelListItem, Message } from '../../../shared/records';
import { setMyLocalTenantConfig, setSession } from '../../services/session';
import { actionsFor } from './actionsFor';

setSession({ profile: { id: 7, enterprise: { id: 1, name: 'Norvale' } } });
afterEach(() => localStorage.clear());

const text = { type: 'text/plain', content: { text: 'hi' } };
const picture = { type: 'media/image', content: { raw: { media: '/a.png' } } };
const file = { type: 'file/regular-file', content: { media: '/a.pdf' }, localPath: '/a.pdf' };
const MUTED = { type: 'GROUP', silent: true, owner: '8' };
const own = { from: { user: '7' } };

/** The actions in the menu. Those that are disabled are in brackets. */
function offered(message: object, channel: object = { type: 'GROUP' }, hasAssistant = false) {
  const whole = { from: { user: '8' }, sendState: 'msg_successful', creationDate: Date.now(), ...message } as Message;
  return actionsFor(whole, channel as ChannelListItem, hasAssistant)
    .map(item => (item === 'line' ? '|' : item.isPossible ? item.action : `(${item.action})`))
    .join(' ');
}

test.each<[string, string, ...Parameters<typeof offered>]>([
  ['a text', 'copy | forward select reply collect |', text],
  ['a text, where there is an assistant', 'copy | forward select reply collect | ask', text, { type: 'GROUP' }, true],
  ['the user’s own text', 'copy | recall forward select reply collect |', { ...text, ...own }],
  [
    'a text that was not sent',
    'copy | delete (forward) (select) (reply) (collect) |',
    { ...text, ...own, sendState: 'msg_error' },
  ],
  ['a picture that isn’t here', '(copy) | (saveAs) forward select reply collect |', picture],
  [
    'an older picture, of which only the name is known',
    '(copy) | (saveAs) (forward) (select) reply (collect) |',
    { type: 'media/image', content: { name: 'a.png' } },
  ],
  ['a file', 'copy | saveAs forward select reply collect showInFolder |', file],
  ['a reply', 'copy | forward select |', { type: 'comment/text-plain', content: {} }],
  ['a forwarded reply', 'copy | forward select reply |', { ...text, content: { text: 'hi', message: '{}' } }],
  ['a text, for who may not write in a muted group', 'copy | forward select collect |', text, MUTED],
  [
    'a text, for who manages a muted group',
    'copy | forward select reply collect |',
    text,
    { ...MUTED, administrators: ['7'] },
  ],
  [
    'a text of an account that takes no answers',
    'copy | forward select collect |',
    text,
    { type: 'SERVICE', input: false },
  ],
  ['a whisper', 'copy | |', { ...text, content: { text: 'hi', whispers: ['7'] } }],
  ['what is to be burnt, for its reader', '', { ...text, content: { messageType: 'text/burn' } }],
  [
    'what is to be burnt, for its sender',
    'copy | recall |',
    { ...text, ...own, content: { messageType: 'text/burn' } },
  ],
  ['a card', '', { type: 'extended/card', content: {} }],
  ['a text of a notice account', 'copy | |', text, { type: 'CAST' }],
  [
    'the user’s own text to a service account',
    'copy | forward select reply collect |',
    { ...text, ...own },
    { type: 'CAST', serviceId: 's' },
  ],
])('%s: %s', (_, actions, ...given) => expect(offered(...given)).toBe(actions));

test('a message can be recalled for a little less than two minutes', () => {
  vi.useFakeTimers();
  const message = { ...text, ...own, creationDate: Date.now() };
  vi.advanceTimersByTime(114_000);
  expect(offered(message)).toContain('recall');
  vi.advanceTimersByTime(2000);
  expect(offered(message)).not.toContain('recall');
  vi.useRealTimers();
});

test('where the enterprise forbids pictures, they are neither sent on nor kept', () => {
  setMyLocalTenantConfig('enable_image_send', 0);
  expect(offered(picture)).toBe('(copy) | (saveAs) reply |');
  expect(offered(file)).toContain('forward');
});
