import x11, { type XResources } from 'x11';
import { ask, type Connection, FROM_PAGER } from './connection';

const LOCAL_PID = 2;
/**
 * Tells the helper windows of the browser's toolkit by their width; they are never shown. A page's window begins with
 * one pixel or with at least 100.
 */
const isHelper = (width = 0) => width > 1 && width < 100;

/**
 * Catches the windows that the browser opens for us before anybody sees them: they wait inside a window of our own
 * that is never shown, where the window manager doesn't find them, and are painted all the same.
 */
export async function catchNewWindows(connection: Connection) {
  const { x, root, atoms, display, unseen } = connection;
  const resources = await ask<XResources>(reply => x.require('res', reply));
  const waitingRoom = x.AllocID();
  x.CreateWindow(waitingRoom, root, 0, 0, 1, 1, 0, 0, 0, 0, { overrideRedirect: 1 });

  /** The window with the keyboard. */
  let active = 0;
  const readActive = async () => {
    [active = 0] = await connection.words(root, '_NET_ACTIVE_WINDOW');
  };
  void readActive();
  connection.onEvent(({ wid, atom }) => wid === root && atom === atoms._NET_ACTIVE_WINDOW && void readActive());

  // A window manager that is late puts a window into its frame after we have taken it: there it would stand empty.
  connection.onEvent(({ name, wid, parent }) => {
    if (name === 'DestroyNotify') unseen.delete(wid);
    if (name === 'ReparentNotify' && parent !== waitingRoom && unseen.has(wid))
      x.ReparentWindow(wid, waitingRoom, 0, 0);
  });

  /** The part of the number that all windows of one connection share. */
  const connectionOf = (id: number) => id & ~display.resource_mask;
  /**
   * The connection from which each browser opens its pages' windows. Its toolkit has another one, and opens a hidden
   * window as large as a page's there when the user presses the first key.
   */
  const pages = new Map<number, number>();
  let expected: { browserPid: number; found(id: number): void } | undefined;
  const take = (id: number, ownerPid?: number) => {
    if (!expected || ownerPid !== expected.browserPid) return;
    if ((pages.get(ownerPid) ?? connectionOf(id)) !== connectionOf(id)) return;
    pages.set(ownerPid, connectionOf(id));
    const before = active;
    x.GetWindowAttributes(id, (_, found) => {
      // This program was late, and the window manager has shown the window and given it the keyboard.
      if (found?.mapState && before) connection.tellManager(before, '_NET_ACTIVE_WINDOW', [FROM_PAGER, 0, 0]);
    });
    const { StructureNotify, PropertyChange, FocusChange } = x11.eventMask;
    x.ChangeWindowAttributes(id, { eventMask: StructureNotify | PropertyChange | FocusChange });
    unseen.add(id);
    x.ReparentWindow(id, waitingRoom, 0, 0);
    expected.found(id);
    expected = undefined;
  };
  /**
   * The programs that have opened windows, by their connections. A browser's helper windows come first, so that its
   * page's window is taken without a question, before it can get the keyboard.
   */
  const owners = new Map<number, number | undefined>();
  connection.onEvent(({ name, parent, wid, overrideRedirect, width }) => {
    if (name !== 'CreateNotify' || parent !== root || !expected) return;
    const program = connectionOf(wid);
    const isPage = !overrideRedirect && !isHelper(width);
    if (owners.get(program) === expected.browserPid) return isPage && take(wid, expected.browserPid);
    resources.QueryClientIds([{ client: wid, mask: LOCAL_PID }], (_, found) => {
      const owner = found?.[0]?.value[0];
      owners.set(program, owner);
      if (isPage) take(wid, owner);
    });
  });

  /** The next window of this browser. One is awaited at a time. */
  return (browserPid: number) =>
    new Promise<number>(found => {
      expected = { browserPid, found };
    });
}
