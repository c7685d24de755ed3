import { type PointerEvent, useState } from 'react';
import { SettingsStore } from '../services/stores/settingsStore';

interface BarState {
  showSlimBar: boolean;
  /** Pixels, of the full bar. */
  width: number;
  minWidth: number;
}

const STORED = 'mainWindowBarState';
const SLIM = 72;
const LEAST = 144;
const GREATEST = 220;
/** So wide a slim bar becomes at once when it is drawn out. */
const WIDENED = 180;

function readState(): BarState {
  const stored = SettingsStore.getData(STORED, true) as Partial<BarState> | undefined;
  return {
    showSlimBar: stored ? Boolean(stored.showSlimBar) : true,
    width: stored?.width || SLIM,
    minWidth: stored?.minWidth || SLIM,
  };
}

/** The bar with the pointer at `x`: it snaps between slim and wide, and follows the pointer where it is wide. */
export function drawTo(x: number, state: BarState): BarState {
  const isWidened = state.minWidth === WIDENED;
  if (state.showSlimBar) return x > 112 ? { showSlimBar: false, width: WIDENED, minWidth: WIDENED } : state;
  // Just widened it stays where it is until the pointer has caught up with it.
  if (isWidened && x < WIDENED) return state;
  if (x < LEAST) return { showSlimBar: true, width: SLIM, minWidth: SLIM };
  return { showSlimBar: false, width: Math.min(GREATEST, x), minWidth: LEAST };
}

/** The width of the bar, which people draw at its right edge and find again at the next start. */
export function useBarWidth() {
  const [state, setState] = useState(readState);

  const startDrawing = (event: PointerEvent<HTMLElement>) => {
    const edge = event.currentTarget;
    edge.setPointerCapture(event.pointerId);
    let drawn = state;
    const move = ({ clientX }: globalThis.PointerEvent) => setState((drawn = drawTo(clientX, drawn)));
    const end = () => {
      edge.removeEventListener('pointermove', move);
      if (!drawn.showSlimBar) setState((drawn = { ...drawn, minWidth: LEAST }));
      SettingsStore.setData(STORED, drawn, true);
    };
    edge.addEventListener('pointermove', move);
    edge.addEventListener('lostpointercapture', end, { once: true });
  };
  return { isSlim: state.showSlimBar, width: state.showSlimBar ? SLIM : state.width, startDrawing };
}
