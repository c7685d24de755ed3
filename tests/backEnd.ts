import { mkdtempSync, rmSync } from 'node:fs';
import { devNull, tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { openLog } from '../backend/log';
import { makeManagers } from '../backend/managers';
import { readDeployment } from '../backend/shell/configFiles';
import { Connection } from '../backend/store/connection';
import { MemoryDesktop, type MemoryWindow } from '../desktop/memory';
import type { Platform } from '../testing/platform';
import { type SignInOptions, signIn } from '../testing/signIn';

export const DATABASE_KEY = 'a key for a test';

/** The whole back end against the practice platform; only the desktop is without a screen. */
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
  return {
    ...managers,
    home,
    desktop,
    main,
    page: main.page,
    /** What the main window's page was told under a name. */
    told: (name: string) => main.told.filter(event => event.name === name).map(({ data }) => data),
    /** Rows of the first account's database, read past the back end. */
    rows<Row>(enterprise: string | number, sql: string, ...values: unknown[]) {
      const name = `${enterprise}_${platform.accounts[0].id}_v2.db`;
      const file = new Connection(join(home, 'data', name), DATABASE_KEY, { readonly: true });
      try {
        return file.all<Row>(sql, values);
      } finally {
        file.close();
      }
    },
    async signIn(options?: SignInOptions) {
      const payload = await signIn(platform, options);
      await main.page.call('signed-in', payload);
      return payload;
    },
    async close() {
      managers.appMgr.closeSocket();
      await managers.dbManager.close();
      openLog(devNull, 'error'); // pings may still run, and report
      rmSync(home, { recursive: true });
    },
  };
}
export type BackEnd = ReturnType<typeof openBackEnd>;
