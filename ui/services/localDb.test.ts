import 'fake-indexeddb/auto';
import { expect, test } from 'vitest';
import { LocalDb } from './localDb';

const view = (id: string) => ({ id, functionID: 'desktop', functionType: 'login', collectTime: 1 });
const enter = (user: string, enterprise: string) => {
  localStorage.setItem('userid', user);
  localStorage.setItem('currentEnterprise', enterprise);
};

test('every user has a database of their own in every enterprise, and nobody has one before', async () => {
  await expect(LocalDb.getDb()).rejects.toThrow();
  enter('7', '12');
  await (await LocalDb.getDb()).write([['client_pv', 'add', view('a')]]);
  enter('7', '13');
  expect(await (await LocalDb.getDb()).getAll('client_pv')).toEqual([]);
  enter('7', '12');
  expect(await (await LocalDb.getDb()).getAll('client_pv')).toEqual([view('a')]);
});

test('a batch is carried out whole or not at all', async () => {
  enter('8', '12');
  const db = await LocalDb.getDb();
  await db.write([['client_pv', 'add', view('a')]]);
  await expect(
    db.write([
      ['client_pv', 'put', view('b')],
      ['client_pv', 'add', view('a')],
    ]),
  ).rejects.toThrow();
  expect(await db.getAll('client_pv')).toEqual([view('a')]);
  await db.write([
    ['client_pv', 'delete', 'a'],
    ['client_pv', 'put', view('c')],
  ]);
  expect(await db.getAll('client_pv')).toEqual([view('c')]);
});

test('records are found by their key and along an index', async () => {
  enter('8', '13');
  const db = await LocalDb.getDb();
  const views = ['a', 'b', 'c', 'd'].map((id, place) => ({
    ...view(id),
    functionType: place < 3 ? 'login' : 'logout',
  }));
  await db.write(views.map(record => ['client_pv', 'put', record]));
  expect([await db.get('client_pv', 'b'), await db.get('client_pv', 'x')]).toEqual([views[1], undefined]);
  expect(await db.findLastByIndex('client_pv', 'functionType', 'login')).toEqual(views[0]);
  expect(await db.findAllByIndex('client_pv', 'functionType')).toEqual(views);
  const logins = IDBKeyRange.only('login');
  expect(await db.findAllByIndex('client_pv', 'functionType', logins, 'prev', 2)).toEqual([views[2], views[1]]);
});

test('an older database keeps its pictures and loses what was only passing through', async () => {
  await new Promise<void>(resolve => {
    const request = indexedDB.open('9/12', 37);
    request.onupgradeneeded = () => {
      for (const name of ['avatar', 'client_pv'])
        request.result.createObjectStore(name, { keyPath: 'id' }).add({ id: 'old' });
    };
    request.onsuccess = () => {
      request.result.close();
      resolve();
    };
  });
  enter('9', '12');
  await LocalDb.getDb();
  const stored = await new Promise<IDBDatabase>(resolve => {
    const request = indexedDB.open('9/12');
    request.onsuccess = () => resolve(request.result);
  });
  const keysOf = (store: string) =>
    new Promise(resolve => {
      const request = stored.transaction(store).objectStore(store).getAllKeys();
      request.onsuccess = () => resolve(request.result);
    });
  expect([stored.version, stored.objectStoreNames.length]).toEqual([38, 11]);
  expect([await keysOf('avatar'), await keysOf('client_pv')]).toEqual([['old'], []]);
});
