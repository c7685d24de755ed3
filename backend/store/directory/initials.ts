import type { Connection } from '../connection';

const ROWS_PER_STEP = 1000;

let pinyin: typeof import('pinyin-pro').pinyin;
/** Has to be called before the first name. The dictionary takes long to load, and few threads need it. */
export async function loadDictionary() {
  ({ pinyin } = await import('pinyin-pro'));
}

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

/** Names use few different characters, and each look into the dictionary takes microseconds. */
const letters = new Map<string, string>();
function letterOf(character: string) {
  let letter = letters.get(character);
  if (letter === undefined)
    letters.set(character, (letter = pinyin(character, { pattern: 'first', toneType: 'none' })));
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
  await loadDictionary();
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
