import { Button, Spin } from 'antd';
import { useLayoutEffect, useRef } from 'react';
import { useLiveValue } from '../services/live';
import { alerts, type Notice, toasts } from '../services/notices';
import { StateMark } from './StateMark';
import './NoticeLayer.css';

function NoticeBox({ notice: { kind, text, action } }: { notice: Notice }) {
  return (
    <div className={`notice notice-${kind}`}>
      {kind === 'loading' ? <Spin size="small" /> : kind !== 'plain' && <StateMark kind={kind} />}
      <span>{text}</span>
      {action && (
        <Button type="link" size="small" onClick={action.run}>
          {action.text}
        </Button>
      )}
    </div>
  );
}

const GAP = 8;

/** Moves notices below the field that has the keyboard if they would cover it: it may be what they speak of. */
function keepOffField(layer: HTMLElement) {
  layer.style.top = '';
  const field = document.activeElement;
  if (!field?.matches('input, textarea')) return;
  const place = field.getBoundingClientRect();
  const isCovered = [...layer.children].some(notice => {
    const { left, right, top, bottom } = notice.getBoundingClientRect();
    return left < place.right && right > place.left && top - GAP < place.bottom && bottom + GAP > place.top;
  });
  const top = place.bottom + GAP;
  if (isCovered && top + layer.offsetHeight < innerHeight) layer.style.top = `${top}px`;
}

/** Draws the window's toasts and alerts; once per window, above everything. */
export function NoticeLayer() {
  const shown = [...useLiveValue(toasts.shown), ...useLiveValue(alerts.shown)];
  const top = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (top.current) keepOffField(top.current);
  });
  return (['top', 'bottom'] as const).map(position => (
    <div
      key={position}
      ref={position === 'top' ? top : undefined}
      className={`notice-layer notice-layer-${position}`}
      role="status"
    >
      {shown
        .filter(notice => notice.position === position)
        .map(notice => (
          <NoticeBox key={notice.id} notice={notice} />
        ))}
    </div>
  ));
}
