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
/** A slim bar whose edge is dragged beyond the first jumps to the second. */
const JUMPS_AT = 112;
const WIDENED = 180;
const slim: BarState = { showSlimBar: true, width: SLIM, minWidth: SLIM };

function readState(): BarState {
  const stored = SettingsStore.getData(STORED, true) as Partial<BarState> | undefined;
  return {
    showSlimBar: stored ? Boolean(stored.showSlimBar) : true,
    width: stored?.width || SLIM,
    minWidth: stored?.minWidth || SLIM,
  };
}

/**
 * The bar's state when its edge is dragged to `x`. A slim bar jumps wide, and keeps that width until the pointer has
 * reached its edge; from then on it follows the pointer, and is slim where that is too far left.
 */
export function dragTo(x: number, state: BarState): BarState {
  const hasJumped = state.minWidth === WIDENED;
  if (x <= JUMPS_AT && (hasJumped || state.minWidth === SLIM)) return slim;
  if (state.minWidth === SLIM) return { showSlimBar: false, width: WIDENED, minWidth: WIDENED };
  if (hasJumped && x < WIDENED) return state;
  if (x < LEAST) return { ...slim, minWidth: LEAST };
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
      setState((dragged = dragged.showSlimBar ? slim : { ...dragged, minWidth: LEAST }));
      SettingsStore.setData(STORED, dragged, true);
    };
    edge.addEventListener('pointermove', move);
    edge.addEventListener('lostpointercapture', end, { once: true });
  };
  return { isSlim: state.showSlimBar, width: state.showSlimBar ? SLIM : state.width, startDragging };
}
