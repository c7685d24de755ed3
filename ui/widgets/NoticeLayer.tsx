import { Button, Spin } from 'antd';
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

/** Draws the window's toasts and alerts; once per window, above everything. */
export function NoticeLayer() {
  const shown = [...useLiveValue(toasts.shown), ...useLiveValue(alerts.shown)];
  return (['top', 'bottom'] as const).map(position => (
    <div key={position} className={`notice-layer notice-layer-${position}`} role="status">
      {shown
        .filter(notice => notice.position === position)
        .map(notice => (
          <NoticeBox key={notice.id} notice={notice} />
        ))}
    </div>
  ));
}
