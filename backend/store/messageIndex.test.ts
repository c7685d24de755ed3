import { expect, test } from 'vitest';
import { indexMessages, mayMatch } from './messageIndex';
import { recallMessage, saveMessage } from './messages';
import { makeMessage, openTemporary } from './temporary.fixture';

const texts = [
  '明天上午开会',
  '上午好，明天见',
  'Budget 100% ready',
  'budget_2027.xlsx',
  "it's 10:30 \\ 你好",
  '😀好的',
  '开',
  '',
];
const patterns = [
  ...['%明天%', '%budget%', '%会%', '%上午好%', '%天上%', '%😀好%', '%BUDGET\\_2%', '%t_2027%', '%100\\%%'],
  ...['%10:30 \\\\ 你%', "%it's%", '%a%b%', '%', '%\\%', `%${'明天上午开会'.repeat(99)}%`],
];

test('the index never hides a message that the pattern finds, written here or by another program', () => {
  const db = openTemporary();
  for (const [index, text] of texts.entries()) saveMessage(db, makeMessage(`m${index}`, { content: { text } }));
  const find = (pattern: string, condition = 'true', values: string[] = []) =>
    db.all(`SELECT id FROM message WHERE ${condition} AND display LIKE ? ESCAPE '\\' ORDER BY id`, [
      ...values,
      pattern,
    ]);
  const compare = () => {
    for (const pattern of patterns) {
      const { condition, values } = mayMatch(pattern);
      expect(find(pattern, condition, values), pattern).toEqual(find(pattern));
    }
  };
  const countCandidates = (pattern: string) => {
    const { condition, values } = mayMatch(pattern);
    return db.all(`SELECT id FROM message WHERE ${condition}`, values).length;
  };

  expect(countCandidates('%明天上午%')).toBe(texts.length);
  compare();
  while (indexMessages(db, 3));
  expect(countCandidates('%明天上午%')).toBe(1);
  compare();

  recallMessage(db, 'me', 'm0', '7', '明天');
  db.run("DELETE FROM message WHERE id IN ('m7', 'm6')");
  db.run("INSERT OR REPLACE INTO message (id, display) VALUES ('m1', 'budget'), ('n', '明天 a b')");
  compare();
  while (indexMessages(db, 3));
  compare();
  expect(countCandidates('%明天上午%')).toBe(0);
});

test('a file that only its content names is found by that name', () => {
  const db = openTemporary();
  db.run(`INSERT INTO message (id, content) VALUES ('old', '{"name":"预算表.xlsx"}'), ('broken', '{"name":')`);
  while (indexMessages(db, 10));
  const { condition, values } = mayMatch('%算表%');
  expect(db.all(`SELECT id FROM message WHERE ${condition}`, values)).toEqual([{ id: 'old' }]);
});
