import { type KeyboardEvent, type PointerEvent, useState } from 'react';
import { useOwnText } from '../texts';

const LEAST = 140;
const MOST = 400;
const STEP = 20;

/** Lets the user change the composer's height at its upper edge. */
export function useHeight() {
  const label = useOwnText()('height');
  const [height, setHeight] = useState(150);
  const set = (height: number) => setHeight(Math.min(Math.max(height, LEAST), MOST));

  const drag = (event: PointerEvent<HTMLElement>) => {
    const { clientY, currentTarget, pointerId } = event;
    currentTarget.setPointerCapture(pointerId);
    currentTarget.onpointermove = move => set(height + clientY - move.clientY);
    currentTarget.onlostpointercapture = () => {
      currentTarget.onpointermove = null;
    };
  };
  const step = ({ key }: KeyboardEvent) => {
    if (key === 'ArrowUp') set(height + STEP);
    if (key === 'ArrowDown') set(height - STEP);
  };
  const edge = (
    // biome-ignore lint/a11y/useSemanticElements: a rule can't be dragged
    <div
      className="chat-footer-edge"
      role="separator"
      aria-label={label}
      aria-orientation="horizontal"
      aria-valuemin={LEAST}
      aria-valuemax={MOST}
      aria-valuenow={height}
      tabIndex={0}
      onPointerDown={drag}
      onKeyDown={step}
    />
  );
  return { height, edge };
}
