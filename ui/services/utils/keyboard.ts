import { desktop } from '../../../desktop/page';

export const isMac = desktop.facts.platform === 'darwin';

/** Whether the key that goes with commands is held: ⌘, elsewhere Ctrl. */
export const isCommand = ({ metaKey, ctrlKey }: { metaKey: boolean; ctrlKey: boolean }) => (isMac ? metaKey : ctrlKey);

/**
 * The letter or digit that a key stands for in shortcuts; empty for other keys. `key` wouldn't do: it is "ф" on a
 * Russian keyboard, where Ctrl+A is pressed there, and "&" on a French one, where 1 is. `code` neither, since it names
 * the key's place: Z on a German keyboard would be Y.
 */
export const letterOf = ({ keyCode }: { keyCode: number }) =>
  /^[A-Z\d]$/.exec(String.fromCharCode(keyCode))?.[0].toLowerCase() ?? '';

/** Whether this is the key for "select all". */
export const isSelectAll = (event: { metaKey: boolean; ctrlKey: boolean; keyCode: number }) =>
  isCommand(event) && letterOf(event) === 'a';
