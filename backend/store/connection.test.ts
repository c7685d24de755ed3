import { spawnSync } from 'node:child_process';
import { createDecipheriv, createHmac, pbkdf2Sync } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { Connection, inSlices } from './connection';
import { newTemporaryFile } from './temporary.fixture';

test('every value comes back as its column means it, and is found again', () => {
  const db = new Connection(newTemporaryFile(), 'test');
  db.run('CREATE TABLE kept (id TEXT, day DATE, flag BOOLEAN, part INTEGER)');
  const day = new Date(1_700_000_000_123);
  db.run('INSERT INTO kept VALUES (?, ?, ?, ?)', [20, day, true, 1.5]);
  db.run('INSERT INTO kept VALUES (?, ?, ?, ?)', [{ a: 1 }, undefined, false, null]);
  expect(db.all('SELECT * FROM kept WHERE id IN (?, ?)', ['20', { a: 1 }])).toEqual([
    { id: '20', day: day.getTime(), flag: 1, part: 1.5 },
    { id: '{"a":1}', day: null, flag: 0, part: null },
  ]);
  expect(db.get('SELECT id FROM kept WHERE id = ?', [20])).toEqual({ id: '20' });
});

test('a failure inside a transaction undoes its own part and leaves none open', () => {
  const file = newTemporaryFile();
  const db = new Connection(file, 'test');
  db.run('CREATE TABLE kept (id TEXT PRIMARY KEY)');
  const add = (id: string) => db.run('INSERT INTO kept VALUES (?)', [id]);
  const fail = () =>
    db.transaction(() => {
      add('undone');
      add('a');
    });
  db.transaction(() => {
    add('a');
    expect(fail).toThrow('UNIQUE');
    add('b');
  });
  expect(fail).toThrow('UNIQUE');
  add('c');
  expect(new Connection(file, 'test').all('SELECT id FROM kept')).toEqual([{ id: 'a' }, { id: 'b' }, { id: 'c' }]);
});

test('what it works with lies in no file that others could read', () => {
  const db = new Connection(newTemporaryFile(), 'test');
  db.run('CREATE TEMP TABLE found AS SELECT hex(zeroblob(1e7)) FROM json_each(?)', [[1, 2, 3]]);
  const files = spawnSync('ls', ['-l', `/proc/${process.pid}/fd`], { encoding: 'utf8' }).stdout;
  expect(files).toContain('test.db');
  expect(files).not.toContain('etilqs'); // the database's name for a temporary file
});

test.each([
  [0, []],
  [600, [600]],
  [1201, [600, 600, 1]],
])('a list of %i is bound in slices', (length, sizes) => {
  const seen: number[] = [];
  const items = Array.from({ length }, (_, index) => index);
  const answer = inSlices(items, (slice, marks) => {
    seen.push(marks.split(',').length);
    return slice;
  });
  expect(seen).toEqual(sizes);
  expect(answer).toEqual(items);
});

test('the file is one that every SQLCipher 4 opens with the key alone', () => {
  const file = newTemporaryFile();
  const db = new Connection(file, "a'key");
  db.run('CREATE TABLE kept (id TEXT)');
  db.close();

  const page = readFileSync(file).subarray(0, 4096);
  const derive = (secret: string | Buffer, salt: Buffer, rounds: number) =>
    pbkdf2Sync(secret, salt, rounds, 32, 'sha512');
  const salt = page.subarray(0, 16);
  const key = derive("a'key", salt, 256_000);
  const signed = Buffer.concat([page.subarray(16, 4032), Buffer.from([1, 0, 0, 0])]);
  const signKey = derive(key, Buffer.from(salt.map(byte => byte ^ 0x3a)), 2);
  expect(createHmac('sha512', signKey).update(signed).digest()).toEqual(page.subarray(4032));

  const cipher = createDecipheriv('aes-256-cbc', key, page.subarray(4016, 4032)).setAutoPadding(false);
  const header = cipher.update(page.subarray(16, 4016));
  expect([header.readUInt16BE(0), header[4]]).toEqual([4096, 80]); // page size, reserved bytes
});
