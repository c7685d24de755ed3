import { setTimeout as sleep } from 'node:timers/promises';
import type { Point } from '../dragging';
import { ask, type Connection } from './connection';

const LEFT_BUTTON = 1 << 8;
const STEP_MS = 8;

interface Pointer {
  rootX: number;
  rootY: number;
  keyMask: number;
}

/**
 * Follows the pointer until its button is released. The display is asked, not the page: a page's own coordinates lag
 * behind a window that moves, and the browser stops telling of the pointer when the window's state changes.
 */
export async function followPointer(connection: Connection, moved: (pointer: Point) => void) {
  const query = () => ask<Pointer>(reply => connection.x.QueryPointer(connection.root, reply));
  let last: Pointer | undefined;
  for (let now = await query(); now.keyMask & LEFT_BUTTON; now = await query()) {
    if (now.rootX !== last?.rootX || now.rootY !== last.rootY) moved({ x: now.rootX, y: now.rootY });
    last = now;
    await sleep(STEP_MS);
  }
}
