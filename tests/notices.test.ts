/*
 * The test takes the name of the desktop's notification service on the program's own message bus,
 * so that notices land in an array. One person signs in, another writes to a group while the
 * window is minimized, and the recorded notice is compared. The signal that a desktop sends for a
 * click must then bring up the conversation. Program and platform are started while the file
 * loads, before the test is registered.
 */
import { createClient, defineInterface } from 'dbus-native';
import { afterAll, expect, test } from 'vitest';
import type { PageDesktop } from '../desktop/page';
import { startWithPlatform, waitFor } from '../testing/program';
import { signInByHand } from '../testing/signIn';

declare const tessaly: PageDesktop;

const { platform, program, stop } = await startWithPlatform();
afterAll(stop);

/** Records the notices that the program sends to the desktop. */
async function openNoticeService() {
  const notices: { title: string; text: string }[] = [];
  const service = defineInterface({
    name: 'org.freedesktop.Notifications',
    methods: {
      Notify: {
        in: { app: 's', id: 'u', icon: 's', title: 's', text: 's', actions: 'as', hints: 'a{sv}', time: 'i' },
        out: { id: 'u' },
        // The new length that `push` returns serves as the notice's number: 1 for the first, 2 for
        // the second. `click` relies on this when it names the latest one.
        handler: ({ title, text }) => notices.push({ title, text }),
      },
    },
    signals: { ActionInvoked: { args: { id: 'u', key: 's' } } },
  });
  const bus = createClient({ busAddress: program.env.DBUS_SESSION_BUS_ADDRESS, plainValues: true });
  bus.exportInterface(service.impl, '/org/freedesktop/Notifications', service.descriptor);
  // Asked for after the export, so that whoever finds the name also finds the interface behind it.
  await bus.requestName('org.freedesktop.Notifications', 0);
  return {
    notices,
    click: () => service.emit.ActionInvoked(notices.length, 'default'),
    close: () => void bus.connection.end(),
  };
}

test('a message that the user does not see is told by the desktop, and a click on that opens its conversation', async () => {
  const [me, ann] = platform.accounts;
  const service = await openNoticeService();
  const page = await program.page('main');
  await signInByHand(page, me);
  const group = await platform.control.createGroup(ann.id, [me.id], '旅行');
  await page.getByText('旅行').waitFor();
  // Runs inside the page, so it can use its argument and the page's globals, but no variable of
  // this test.
  const countAnns = async (id: string) => {
    const found = await tessaly.call('dbQuery', { method: 'findContactsByIds', data: { uids: [id] } });
    return Array.isArray(found) && found.length;
  };
  // The expected notice begins with her name. An empty list counts as 0, so the wait goes on until
  // she is found.
  await waitFor('the directory, which has her name', () => page.evaluate(countAnns, ann.id));

  // A page counts as focused while a test controls it, so the test lets go of it.
  await page.evaluate(() => tessaly.tell('minimize'));
  await page.context().browser()?.close();
  await platform.control.write(ann.id, group, { type: 'text/plain', text: '@1 明天见', mentions: { 1: me.id } });
  await waitFor('the notice', () => service.notices.length);
  expect(service.notices).toEqual([{ title: '旅行', text: `${ann.name}: @${me.name} 明天见` }]);
  // The page is fetched again, because the old one belonged to the connection closed above.
  const message = (await program.page('main')).locator('[id^=message-]').getByText('明天见');
  await waitFor('its conversation', () => {
    service.click(); // repeated, because the program may not know the notice's number yet
    return message.isVisible();
  });
  service.close();
});
