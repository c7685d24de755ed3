import { ask, type Connection } from './connection';

const SHIFT = 1;
const CONTROL = 4;
const ALT = 8;
const SUPER = 64;
const MODIFIERS: Record<string, number> = {
  shift: SHIFT,
  ctrl: CONTROL,
  control: CONTROL,
  commandorcontrol: CONTROL,
  cmdorctrl: CONTROL,
  alt: ALT,
  option: ALT,
  super: SUPER,
  meta: SUPER,
};
/** Caps Lock and Num Lock, on and off: a grab counts for exactly the modifiers that it names. */
const LOCKS = [0, 2, 16, 18];

/** The display's numbers of the keys that have no letter. */
const KEYS: Record<string, number> = {
  esc: 0xff1b,
  escape: 0xff1b,
  tab: 0xff09,
  enter: 0xff0d,
  return: 0xff0d,
  backspace: 0xff08,
  delete: 0xffff,
  insert: 0xff63,
  home: 0xff50,
  end: 0xff57,
  pageup: 0xff55,
  pagedown: 0xff56,
  left: 0xff51,
  up: 0xff52,
  right: 0xff53,
  down: 0xff54,
  printscreen: 0xff61,
  space: 0x20,
  plus: 0x2b,
};

/** Reads "CommandOrControl+Alt+Q"; undefined for what names no key. */
function parseShortcut(keys: string) {
  const names = keys.toLowerCase().split('+');
  const key = names.pop() ?? '';
  if (names.some(name => !Object.hasOwn(MODIFIERS, name))) return undefined;
  const functionKey = /^f([1-9]|1\d|2[0-4])$/.exec(key);
  const symbol = functionKey ? 0xffbd + Number(functionKey[1]) : key.length === 1 ? key.charCodeAt(0) : KEYS[key];
  if (!symbol) return undefined;
  return { symbol, modifiers: names.reduce((all, name) => all | (MODIFIERS[name] ?? 0), 0) };
}

/** The rows of keys by the number of their first one. Without Latin letters, a letter's key is where others have it. */
const PLACES = { 10: '1234567890', 24: 'qwertyuiop', 38: 'asdfghjkl', 52: 'zxcvbnm' };

/**
 * The number of the key that gives a symbol. `mapping` has the symbols of each key: those of the first layout come first,
 * and in another one the same letter may be elsewhere.
 */
export function findKey(mapping: readonly (readonly number[])[], first: number, symbol: number) {
  const columns = mapping[0]?.keys() ?? [];
  for (const column of columns) {
    const place = mapping.findIndex(symbols => symbols[column] === symbol);
    if (place >= 0) return first + place;
  }
  for (const [start, keys] of Object.entries(PLACES)) {
    const place = keys.indexOf(String.fromCharCode(symbol));
    if (place >= 0) return Number(start) + place;
  }
  return undefined;
}

interface Place {
  code: number;
  modifiers: number;
}
interface Registered extends Place {
  run: () => void;
}
const areSame = (one: Place) => (other: Place) => one.code === other.code && one.modifiers === other.modifiers;

/** A new layout is told several times. */
const LAYOUT_RESTS_MS = 100;

/** Shortcuts that work whichever program has the focus. If two have the same keys, the newer one runs. */
export class Shortcuts {
  readonly #registered = new Map<string, Registered>();

  constructor(private readonly connection: Connection) {
    const held = SHIFT | CONTROL | ALT | SUPER;
    let following: ReturnType<typeof setTimeout>;
    connection.onEvent(({ name, keycode = 0, buttons = 0 }) => {
      if (name === 'MappingNotify') {
        clearTimeout(following);
        following = setTimeout(() => void this.#followLayout(), LAYOUT_RESTS_MS);
      }
      if (name !== 'KeyPress') return;
      const pressed = { code: keycode, modifiers: buttons & held };
      [...this.#registered.values()].findLast(areSame(pressed))?.run();
    });
  }

  /** Answers what tells where a shortcut's keys are in the present layout. */
  async #readLayout() {
    const { x, display } = this.connection;
    const { min_keycode: first, max_keycode: last } = display;
    const mapping = await ask<number[][]>(reply => x.GetKeyboardMapping(first, last - first + 1, reply));
    return (keys: string): Place | undefined => {
      const shortcut = parseShortcut(keys);
      const code = shortcut && findKey(mapping, first, shortcut.symbol);
      return code ? { code, modifiers: shortcut.modifiers } : undefined;
    };
  }
  async #followLayout() {
    const find = await this.#readLayout();
    for (const [keys, { code, run }] of [...this.#registered]) {
      const place = find(keys);
      // What has stayed isn't touched: a key that is pressed just then would get lost.
      if (place?.code !== code) void this.#grab(keys, run, place);
    }
  }

  /** False when another program holds the keys, or the text names none. */
  async register(keys: string, run: () => void) {
    const find = await this.#readLayout();
    return this.#grab(keys, run, find(keys));
  }
  async #grab(keys: string, run: () => void, place?: Place) {
    this.unregister(keys);
    if (!place) return false;
    const { x, root } = this.connection;
    const grabs = LOCKS.map(lock =>
      ask(reply => x.GrabKey(root, 0, place.modifiers | lock, place.code, 1, 1, error => reply(error, undefined))),
    );
    this.#registered.set(keys, { ...place, run });
    const isFree = (await Promise.allSettled(grabs)).every(({ status }) => status === 'fulfilled');
    if (!isFree) this.unregister(keys);
    return isFree;
  }
  unregister(keys: string) {
    const shortcut = this.#registered.get(keys);
    if (!shortcut) return;
    this.#registered.delete(keys);
    if ([...this.#registered.values()].some(areSame(shortcut))) return;
    for (const lock of LOCKS)
      this.connection.x.UngrabKey(this.connection.root, shortcut.code, shortcut.modifiers | lock);
  }
}
