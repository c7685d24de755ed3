import { cpSync } from 'node:fs';
import type { BrowserDesktop } from '../desktop/browser/desktop';
import type { ChannelListItem, Message } from '../shared/records';
import { once, startTestDesktop } from '../testing/desktop';
import { startDisplay } from '../testing/display';
import type { Measure } from './store';

const PUSHES = 10_000;
const SPOKEN_IN = 500;
const best = (values: number[]) => Math.min(...values);

const makeMessage = (index: number): Message => ({
  id: `m${index}`,
  type: 'text/plain',
  channel: `c${index % SPOKEN_IN}`,
  content: { text: `明天上午十点在三楼会议室讨论预算 ${index}`, mentions: {} },
  creationDate: index,
  from: { user: '8', enterprise: '12' },
  sendState: 'msg_successful',
});

const makeConversation = (index: number): ChannelListItem => ({
  ...{ id: `c${index}`, type: 'GROUP', name: `群 ${index}`, title: `群 ${index}`, owner: '8', creationDate: 0 },
  ...{ stick: false, hide: false, dnd: true, silent: false, admin_invite_only: false, input: true },
  ...{ msg: makeMessage(index), unReadNums: 0, hasAtMe: false },
  memberUsers: [1, 2, 3, 4].map(id => ({ id: `${id}`, name: `同事 ${id}`, update_time: '1798761600000' })),
});

const makeConversations = (length: number) => Array.from({ length }, (_, index) => makeConversation(index));

/** A desktop that shows the signed-in main window over made-up answers, and a page that only counts what it hears. */
async function startPages(channels: readonly ChannelListItem[], members: readonly string[] = []) {
  const { desktop, options, stop } = await startTestDesktop({
    'counter.html': `<script>
      let count = 0;
      tessaly.on('ravo.chat', () => document.body.textContent = ++count);
      tessaly.on('group_name_changed', ({ name }) => document.body.textContent = name);
    </script>`,
  });
  cpSync('dist/build', options.pages, { recursive: true });
  Object.assign(options.facts, { settings: {} });
  const profile = { id: 7, enterprise: { id: 12, name: '青禾科技', clusters: [] } };
  desktop.answer({
    tells: {},
    calls: {
      props: () => ({ type: 'main', props: { machineId: 'm', isSignedIn: true } }),
      config: () => ({ profile }),
      'dbManager.getChannel': () => ({ ...channels[0], members, administrators: [] }),
      db_query: ({ method, data }: { method: string; data: { uids: string[] } }) => {
        if (method === 'findContactsByIds') return data.uids.map(id => ({ id, name: `同事 ${id}` }));
        return method === 'findAllChannels' ? channels : [];
      },
    },
    callsNow: { 'settings-get': () => undefined },
    events: {},
  } as never);
  return { desktop, stop };
}

/** Resolves once the newest window shows a text. */
const shows = (desktop: BrowserDesktop, text: string) =>
  desktop.windows.at(-1)?.page?.session.send('Runtime.evaluate', {
    expression: `new Promise(resolve => {
      const look = () => (document.body?.innerText.includes('${text}') ? resolve() : setTimeout(look, 4));
      look();
    })`,
    awaitPromise: true,
  });

async function onDisplay<Answer>(work: () => Promise<Answer>) {
  const display = await startDisplay();
  const usual = process.env.DISPLAY;
  Object.assign(process.env, display.env);
  const answer = await work();
  await display.stop();
  process.env.DISPLAY = usual ?? '';
  return answer;
}

/** 10,000 messages in 500 conversations, until the page shows what came last. */
export const measurePushes = (): Promise<Measure[]> =>
  onDisplay(async () => {
    const { desktop, stop } = await startPages(makeConversations(SPOKEN_IN));
    const times = { 'index.html': [] as number[], 'counter.html': [] as number[] };
    for (let round = 0; round < 4; round++)
      for (const [path, taken] of Object.entries(times)) {
        const window = desktop.openWindow({ path: `/${path}`, width: 1240, height: 800 });
        await once(window, 'ready-to-show');
        if (path === 'index.html') await shows(desktop, '群 ');
        const start = performance.now();
        for (let index = 0; index < PUSHES; index++) window.tell('ravo.chat', makeMessage(SPOKEN_IN + index));
        window.tell('group_name_changed', { cid: `c${(PUSHES - 1) % SPOKEN_IN}`, name: 'the last' });
        await shows(desktop, 'the last');
        taken.push(performance.now() - start);
        window.destroy();
      }
    await stop();
    const value = best(times['index.html']) / best(times['counter.html']);
    return [{ name: '10,000 pushes shown / counted', value, bound: 3 }];
  });

/** What the main window's page needs for 10,000 conversations, beside their JSON text. */
export const measureMemory = (): Promise<Measure[]> =>
  onDisplay(async () => {
    const usedBy = async (channels: readonly ChannelListItem[]) => {
      const { desktop, stop } = await startPages(channels);
      await once(desktop.openWindow({ path: '/index.html', width: 1240, height: 800 }), 'ready-to-show');
      await shows(desktop, '群 ');
      const { session } = desktop.windows[0].page as NonNullable<(typeof desktop.windows)[0]['page']>;
      await session.send('HeapProfiler.collectGarbage');
      const { usedSize } = await session.send('Runtime.getHeapUsage');
      await stop();
      return usedSize;
    };
    const channels = makeConversations(10_000);
    const value = ((await usedBy(channels)) - (await usedBy(makeConversations(1)))) / JSON.stringify(channels).length;
    return [{ name: 'memory of 10,000 conversations / their JSON', value, bound: 3 }];
  });

/** From the click until the people of a group are drawn. */
export const measureDetails = (): Promise<Measure[]> =>
  onDisplay(async () => {
    const openDetails = async (count: number) => {
      const members = Array.from({ length: count }, (_, id) => `${id}`);
      const { desktop, stop } = await startPages(makeConversations(1), members);
      await once(desktop.openWindow({ path: '/index.html', width: 1240, height: 800 }), 'ready-to-show');
      await shows(desktop, '群 ');
      const { session } = desktop.windows[0].page as NonNullable<(typeof desktop.windows)[0]['page']>;
      const { result } = await session.send('Runtime.evaluate', {
        expression: `(async () => {
          const until = async look => { while (!look()) await new Promise(requestAnimationFrame); };
          document.querySelector('.channel-row').click();
          await until(() => document.querySelector('.chat-top')?.textContent.includes('(${count})'));
          const times = [];
          for (let round = 0; round < 8; round++) {
            const start = performance.now();
            document.querySelector('.chat-top-more').click();
            await until(() => document.querySelector('.member-tile'));
            times.push(performance.now() - start);
            document.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
            await until(() => !document.querySelector('.member-tile'));
          }
          return Math.min(...times);
        })()`,
        awaitPromise: true,
        returnByValue: true,
      });
      await stop();
      return result.value as number;
    };
    const value = (await openDetails(10_000)) / (await openDetails(10));
    return [{ name: 'details of a group of 10,000 / of 10', value, bound: 3 }];
  });
