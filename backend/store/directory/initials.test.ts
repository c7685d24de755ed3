import { expect, test } from 'vitest';
import { openTemporary } from '../temporary.fixture';
import { fillInitials, initialsOf } from './initials';

test('initials of Chinese, foreign and missing names', () => {
  for (const [name, initials] of [
    ['刘丽华', 'llh'],
    ['曾小贤', 'zxx'],
    ['区小曾', 'oxc'],
    ['华春莹', 'hcy'],
    ['王 Tom 2', 'w Tom 2'],
    ['𠮷田', '𠮷t'],
    ['长孙一弹', 'csyt'],
    ['', ''],
    [null, ''],
  ])
    expect(initialsOf(name), String(name)).toBe(initials);
});

test('people stored without initials get them, whatever their ids and names', async () => {
  const db = openTemporary();
  db.transaction(() => {
    for (let id = 1; id <= 2500; id++) db.run("INSERT INTO contacts (id, name) VALUES (?, '李雷')", [id]);
    db.run("INSERT INTO contacts (id, name, pinyin_initials) VALUES ('u-1', NULL, NULL), ('2501', '李雷', 'kept')");
  });
  await fillInitials(db);
  expect(db.all('SELECT pinyin_initials AS initials, count(*) AS count FROM contacts GROUP BY 1 ORDER BY 2')).toEqual([
    { initials: '', count: 1 },
    { initials: 'kept', count: 1 },
    { initials: 'll', count: 2500 },
  ]);
});
