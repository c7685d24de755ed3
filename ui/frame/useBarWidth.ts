import { type PointerEvent, useState } from 'react';
import { SettingsStore } from '../services/stores/settingsStore';

interface BarState {
  showSlimBar: boolean;
  /** In pixels, while the bar isn't slim. */
  width: number;
  minWidth: number;
}

const STORED = 'mainWindowBarState';
const SLIM = 72;
const LEAST = 144;
const GREATEST = 220;
/** The width that a slim bar jumps to when the user drags it wider. */
const WIDENED = 180;

function readState(): BarState {
  const stored = SettingsStore.getData(STORED, true) as Partial<BarState> | undefined;
  return {
    showSlimBar: stored ? Boolean(stored.showSlimBar) : true,
    width: stored?.width || SLIM,
    minWidth: stored?.minWidth || SLIM,
  };
}

/**
 * The bar's state when its edge is dragged to `x`: it jumps between slim and wide, and follows the pointer while it is
 * wide.
 */
export function dragTo(x: number, state: BarState): BarState {
  const isWidened = state.minWidth === WIDENED;
  if (state.showSlimBar) return x > 112 ? { showSlimBar: false, width: WIDENED, minWidth: WIDENED } : state;
  // Right after the jump it keeps its width until the pointer has reached the edge.
  if (isWidened && x < WIDENED) return state;
  if (x < LEAST) return { showSlimBar: true, width: SLIM, minWidth: SLIM };
  return { showSlimBar: false, width: Math.min(GREATEST, x), minWidth: LEAST };
}

/** The width of the bar, which users change by dragging its right edge. It is stored for the next start. */
export function useBarWidth() {
  const [state, setState] = useState(readState);

  const startDragging = (event: PointerEvent<HTMLElement>) => {
    const edge = event.currentTarget;
    edge.setPointerCapture(event.pointerId);
    let dragged = state;
    const move = ({ clientX }: globalThis.PointerEvent) => setState((dragged = dragTo(clientX, dragged)));
    const end = () => {
      edge.removeEventListener('pointermove', move);
      if (!dragged.showSlimBar) setState((dragged = { ...dragged, minWidth: LEAST }));
      SettingsStore.setData(STORED, dragged, true);
    };
    edge.addEventListener('pointermove', move);
    edge.addEventListener('lostpointercapture', end, { once: true });
  };
  return { isSlim: state.showSlimBar, width: state.showSlimBar ? SLIM : state.width, startDragging };
}
