import { mkdtempSync, rmSync } from 'node:fs';
import { devNull, tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { openLog } from '../backend/log';
import { makeManagers } from '../backend/managers';
import { readDeployment } from '../backend/shell/configFiles';
import { Connection } from '../backend/store/connection';
import { MemoryDesktop, type MemoryWindow } from '../desktop/memory.fixture';
import type { Platform } from './platform';
import { type SignInOptions, signIn } from './signIn';

export const DATABASE_KEY = 'a key for a test';

/** The whole back end with the practice platform, on a desktop in memory. */
export function openBackEnd(
  platform: Pick<Platform, 'accounts' | 'settings'>,
  home = mkdtempSync(join(tmpdir(), 'tessaly-')),
) {
  openLog(join(home, 'tessaly.log'), 'debug');
  const desktop = new MemoryDesktop();
  const managers = makeManagers(desktop, {
    folder: resolve('dist'),
    home,
    settings: { ...readDeployment('dist'), ...platform.settings, databaseKey: DATABASE_KEY },
    version: '3.5.0',
    locale: 'zh-CN',
    isDevelopment: false,
    quit() {},
    relaunch() {},
  });
  const main = managers.shell.open() as MemoryWindow;
  main.emit('ready-to-show');
  function withFile<Answer>(enterprise: string, work: (file: Connection) => Answer) {
    const file = new Connection(join(home, 'data', `${enterprise}_${platform.accounts[0].id}_v2.db`), DATABASE_KEY);
    try {
      return work(file);
    } finally {
      file.close();
    }
  }
  return {
    ...managers,
    home,
    desktop,
    main,
    page: main.page,
    /** What the main window's page was told by events of this name. */
    told: (name: string) => main.told.filter(event => event.name === name).map(({ data }) => data),
    /** Opens the first account's database directly, without the back end. */
    withFile,
    rows: <Row>(enterprise: string, sql: string, ...values: unknown[]) =>
      withFile(enterprise, file => file.all<Row>(sql, values)),
    /** Resolves when all earlier writes to the database are committed. */
    stored: () => managers.dbManager.store.deleteMessage('none'),
    async signIn(options?: SignInOptions) {
      const payload = await signIn(platform, options);
      await main.page.call('signedIn', payload);
      return payload;
    },
    async close() {
      managers.linkManager.closeSocket();
      await managers.dbManager.close();
      openLog(devNull, 'error'); // pings may still be running, and would write to a deleted folder
      rmSync(home, { recursive: true });
    },
  };
}
export type BackEnd = ReturnType<typeof openBackEnd>;
