import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { monitorEventLoopDelay } from 'node:perf_hooks';
import { DBManager } from '../backend/store';
import { Connection } from '../backend/store/connection';
import { upgradeSchema } from '../backend/store/schema';
import type { ChatMessage } from '../shared/records';

/** A measured proportion and the most that it may be. */
export interface Measure {
  name: string;
  value: number;
  bound: number;
}

const KEY = 'benchmark-key-16';

async function withStore<Answer>(work: (manager: DBManager, home: string) => Promise<Answer>) {
  const home = mkdtempSync(join(tmpdir(), 'store-'));
  const manager = new DBManager({
    home,
    threadScript: join(process.cwd(), 'dist/database.js'),
    databaseKey: KEY,
    showError: async () => {},
  });
  try {
    await manager.init({ currentEnterprise: 'E1', userProfile: { id: 7 } });
    return await work(manager, home);
  } finally {
    await manager.close();
    rmSync(home, { recursive: true });
  }
}

const makeMessage = (index: number): ChatMessage => ({
  message: '1.0',
  id: `m${index}`,
  type: 'text/plain',
  channel: `c${index % 100}`,
  from: { user: 1000 + (index % 50), enterprise: 'E1' },
  creationDate: new Date(1_735_689_600_000 + index * 1000).toISOString(),
  content: { text: `第${index}条消息：明天上午十点在三楼会议室讨论预算，请带上 budget-${index}.xlsx` },
});

/** Pushed messages, from the first call to the last committed row, against the same rows by one prepared statement. */
export async function pushedMessages(): Promise<Measure[]> {
  return withStore(async (manager, home) => {
    const messages = Array.from({ length: 10_000 }, (_, index) => makeMessage(index));
    const bare = new Connection(join(home, 'bare.db'), KEY);
    upgradeSchema(bare);
    const bareStart = performance.now();
    bare.transaction(() => {
      for (const message of messages)
        bare.run(
          `INSERT INTO message (id, version, type, from_user, from_enterprise, channel, send_state, creation_date,
             display, content) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
          [
            message.id,
            message.message,
            message.type,
            message.from?.user,
            message.from?.enterprise,
            message.channel,
            'msg_successful',
            Date.parse(message.creationDate as string),
            message.content.text,
            JSON.stringify(message.content),
          ],
        );
    });
    const bareMs = performance.now() - bareStart;
    bare.close();

    const delay = monitorEventLoopDelay({ resolution: 1 });
    delay.enable();
    const start = performance.now();
    const saves: Promise<unknown>[] = [];
    for (const message of messages) {
      saves.push(manager.store.saveMessage(message));
      if (saves.length % 50 === 0) await new Promise(setImmediate); // as they come from the link
    }
    await Promise.all(saves);
    const storeMs = performance.now() - start;
    delay.disable();
    console.log({ bareMs, storeMs });
    return [
      { name: '10,000 pushed messages against bare inserts', value: storeMs / bareMs, bound: 6 },
      { name: 'latest turn of the loop meanwhile, in ms', value: delay.max / 1e6, bound: 50 },
    ];
  });
}
