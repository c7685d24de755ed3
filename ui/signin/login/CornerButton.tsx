/*
 * Draws the button in the corner that leads from one way of signing in to another. The key of a
 * drawing is also the message key of its tooltip and label, so a new kind needs a path here and a
 * text of the same name.
 */
import { Button, Tooltip } from 'antd';
import { useText } from '../../texts';

const drawings = {
  scanQrCodeLogin:
    'M4 4h6v6H4zM14 4h6v6h-6zM4 14h6v6H4zM14 14h2.500v2.500H14zM20 14v2.500M14 20h2.500M20 20v-.1M7 7v.1M17 7v.1M7 17v.1',
  accountLogin: 'M4 4.500h16v11H4zM9 19.500h6M12 15.500v4',
};

/** Switches between the forms and the QR code. */
export function CornerButton({ kind, onClick }: { kind: keyof typeof drawings; onClick: () => void }) {
  const text = useText();
  return (
    <Tooltip title={text(kind)} placement="left">
      <Button type="text" className="login-corner" aria-label={text(kind)} onClick={onClick}>
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path d={drawings[kind]} />
        </svg>
      </Button>
    </Tooltip>
  );
}
