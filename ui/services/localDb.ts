import type { ImageCacheEntry } from './pictures';
import type { BotProfile } from './servers/directory';
import type { PvRecord } from './usageStatistics';

interface Store {
  keyPath: string;
  /** Key path of each index by its name. */
  indexes?: Readonly<Record<string, string | string[]>>;
  /** Emptied when `VERSION` has gone up. */
  isTemporary?: boolean;
}

const VERSION = 38;
/** The databases of existing installations have all of these stores; `Records` names the ones in use. */
const STORES = {
  avatar: { keyPath: 'remote', indexes: { local: 'local' } },
  chat_img: { keyPath: 'remote', indexes: { local: 'local' } },
  message: {
    keyPath: 'id',
    indexes: {
      channel: ['channel', 'creationDate'],
      creationDate: 'creationDate',
      uploadId: 'uploadId',
      type: ['type', 'channel', 'creationDate'],
      sendState: ['sendState', 'creationDate'],
    },
  },
  client_pv: { keyPath: 'id', indexes: { functionType: 'functionType' }, isTemporary: true },
  cli_exception: { keyPath: 'id' },
  contacts_config: { keyPath: 'id' },
  oss_checkpoint: { keyPath: 'id', isTemporary: true },
  bexa_bot: { keyPath: 'id', isTemporary: true },
  draft_msg: { keyPath: 'channel', isTemporary: true },
  transfer_task: { keyPath: 'id', indexes: { type: 'type' }, isTemporary: true },
  client_config: { keyPath: 'key' },
} as const satisfies Record<string, Store>;

/** The records of the stores in use. */
interface Records {
  avatar: ImageCacheEntry;
  client_pv: PvRecord;
  bexa_bot: BotProfile;
}
type Name = keyof Records & keyof typeof STORES;
type IndexOf<Store extends Name> = (typeof STORES)[Store] extends { indexes: infer Indexes }
  ? keyof Indexes & string
  : never;

/** One step of a batch; "add" fails where the key is taken. */
export type Change = {
  [Store in Name]:
    | [store: Store, action: 'add' | 'put', record: Records[Store]]
    | [store: Store, action: 'delete', key: IDBValidKey]
    | [store: Store, action: 'clear'];
}[Name];

const resultOf = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

/** The browser's database for one user in one enterprise, shared by all windows. */
class CacheDb {
  constructor(private readonly database: IDBDatabase) {}

  /** Carries out all changes, or none. */
  async write(changes: Change[]) {
    if (!changes.length) return;
    await new Promise<void>((resolve, reject) => {
      const transaction = this.database.transaction([...new Set(changes.map(([store]) => store))], 'readwrite');
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
      for (const [name, action, value] of changes) {
        const store = transaction.objectStore(name);
        if (action === 'clear') store.clear();
        else if (action === 'delete') store.delete(value);
        else store[action](value);
      }
    });
  }

  #open = (store: Name) => this.database.transaction(store).objectStore(store);

  get<Store extends Name>(store: Store, key: IDBValidKey): Promise<Records[Store] | undefined> {
    return resultOf(this.#open(store).get(key));
  }
  /** In the order of the keys. */
  getAll<Store extends Name>(store: Store): Promise<Records[Store][]> {
    return resultOf(this.#open(store).getAll());
  }
  /** The first record that an index has under a key. */
  findLastByIndex<Store extends Name>(
    store: Store,
    index: IndexOf<Store>,
    key: IDBValidKey,
  ): Promise<Records[Store] | undefined> {
    return resultOf(this.#open(store).index(index).get(key));
  }
  /** In the index's order: at most `count`, of all keys where no range is given. */
  findAllByIndex<Store extends Name>(
    store: Store,
    index: IndexOf<Store>,
    range?: IDBKeyRange,
    direction?: IDBCursorDirection,
    count = Number.POSITIVE_INFINITY,
  ) {
    return new Promise<Records[Store][]>((resolve, reject) => {
      const found: Records[Store][] = [];
      const walk = this.#open(store).index(index).openCursor(range, direction);
      walk.onerror = () => reject(walk.error);
      walk.onsuccess = () => {
        const cursor = walk.result;
        if (cursor) found.push(cursor.value);
        if (cursor && found.length < count) cursor.continue();
        else resolve(found);
      };
    });
  }
}

function upgrade(database: IDBDatabase) {
  for (const [name, { keyPath, indexes = {}, isTemporary }] of Object.entries<Store>(STORES)) {
    const isThere = database.objectStoreNames.contains(name);
    if (isThere && !isTemporary) continue;
    if (isThere) database.deleteObjectStore(name);
    const store = database.createObjectStore(name, { keyPath });
    for (const [index, path] of Object.entries(indexes)) store.createIndex(index, path);
  }
}

const open = new Map<string, Promise<CacheDb>>();

async function openDb(name: string) {
  const request = indexedDB.open(name, VERSION);
  request.onupgradeneeded = () => upgrade(request.result);
  const database = await resultOf(request);
  // The disk has failed, or the user's data was cleared.
  database.onclose = () => open.delete(name);
  // Another window wants to delete or upgrade it, and would wait for this one.
  database.onversionchange = () => {
    database.close();
    open.delete(name);
  };
  return new CacheDb(database);
}

export const LocalDb = {
  /** The database of the user and the enterprise that are signed in now. Fails before anybody is. */
  async getDb() {
    const user = localStorage.getItem('userid');
    const enterprise = localStorage.getItem('currentEnterprise');
    if (!user || !enterprise) throw new Error('nobody is signed in yet');
    const name = `${user}/${enterprise}`;
    let opening = open.get(name);
    if (!opening) {
      opening = openDb(name);
      open.set(name, opening);
      opening.catch(() => open.delete(name)); // the next caller tries again
    }
    return opening;
  },
};
