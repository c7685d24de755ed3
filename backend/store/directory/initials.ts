import type { Connection } from '../connection';

const ROWS_PER_STEP = 1000;

/** The first character of each letter in the order of the Chinese dictionary, which this Node brings with it. */
const FIRSTS = Object.entries({
  ...{ a: '阿', b: '八', c: '嚓', d: '哒', e: '妸', f: '发', g: '旮', h: '哈', j: '讥', k: '咔', l: '垃', m: '妈' },
  ...{ n: '拿', o: '噢', p: '妑', q: '七', r: '呥', s: '仨', t: '他', w: '穵', x: '夕', y: '丫', z: '帀' },
});
const order = new Intl.Collator('zh-u-co-pinyin');
/** Characters that stand there under another of their readings than the usual one, each row behind its letter. */
const USUAL =
  `a吖嗄嚣 b泊陂 c刹匙楱樘郗酢长 d沲 e佴阏 f蕃 g胲 h镐鹄鹘 j噱箐袷鳜 k蚵 l靓 m玟貉 n乜粘辗 p丬埔耙芘莩骠 q丌峤湫茄荠荨覃
  s伺俟晟杓栅葚 t囤弹沓苕调钭镡饧 w喔於莞 x圩歙窨郄 y仡剡哕荑荥蝤铫阽 z咀幢溱翟茈`.split(/\s+/);

/** Characters with another reading when they are surnames. */
const SURNAMES: Record<string, string> = {
  曾: 'z',
  查: 'z',
  单: 's',
  种: 'c',
  仇: 'q',
  区: 'o',
  华: 'h',
  乐: 'y',
  尉: 'y',
  朴: 'p',
  解: 'x',
  召: 's',
  盖: 'g',
  翟: 'z',
};

/** Names use few different characters. */
const letters = new Map<string, string>();
function letterOf(character: string) {
  let letter = letters.get(character);
  if (letter === undefined) {
    const usual = USUAL.find(row => row.includes(character))?.[0];
    const inOrder = FIRSTS.findLast(([, first]) => order.compare(first, character) <= 0)?.[0];
    letter = /[一-龥]/.test(character) ? (usual ?? inOrder ?? character) : character;
    letters.set(character, letter);
  }
  return letter;
}

/** The first letters of a Chinese name's syllables. Other characters stay as they are. */
export function initialsOf(name?: string | null) {
  const [first, ...others] = name ?? '';
  return first === undefined ? '' : (SURNAMES[first] ?? letterOf(first)) + others.map(letterOf).join('');
}

/**
 * Adds the initials of people who were stored by a version without them. Pauses in between, so that other work gets its
 * turn.
 */
export async function fillInitials(db: Connection) {
  while (!db.closing.signal.aborted) {
    const people = db.all<{ id: string; name: string | null }>(
      'SELECT id, name FROM contacts WHERE pinyin_initials IS NULL LIMIT ?',
      [ROWS_PER_STEP],
    );
    if (!people.length) return;
    db.transaction(() => {
      for (const { id, name } of people)
        db.run('UPDATE contacts SET pinyin_initials = ? WHERE id = ?', [initialsOf(name), id]);
    });
    await new Promise(setImmediate);
  }
}
