import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DBManager } from '../backend/store';
import { MemoryDesktop, type MemoryWindow } from '../desktop/memory.fixture';
import type { SignInPayload } from '../shared/records';

/** The key of the databases that are measured. */
export const KEY = 'benchmark-key-16';

export interface Place {
  manager: DBManager;
  window: MemoryWindow;
  home: string;
  /** The file that the manager has open. */
  file: string;
}

/** Opens a database manager with a main window while `work` runs. */
export async function withStore<Answer>(
  payload: Pick<SignInPayload, 'currentEnterprise' | 'userProfile'>,
  work: (place: Place) => Promise<Answer>,
) {
  const home = mkdtempSync(join(tmpdir(), 'tessaly-'));
  const desktop = new MemoryDesktop();
  const window = desktop.openWindow({ path: '/' });
  const manager = new DBManager({
    home,
    threadScript: 'dist/database.js',
    databaseKey: KEY,
    showError: desktop.services.showError,
    mainWindow: () => window,
    pingLog: { pingNet() {} },
    renewLink() {},
  });
  desktop.answer(manager.handlers);
  try {
    await manager.init(payload);
    await manager.store.findAllChannels('7'); // waits until the reading thread has started
    const file = join(home, 'data', `${payload.currentEnterprise}_${payload.userProfile.id}_v2.db`);
    return await work({ manager, window, home, file });
  } finally {
    await manager.close();
    rmSync(home, { recursive: true, maxRetries: 5 });
  }
}
