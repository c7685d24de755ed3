import { Button } from 'antd';
import { type MouseEvent, type ReactNode, useId, useRef } from 'react';
import { BaseModal } from './BaseModal';
import { StateMark } from './StateMark';
import './AlertView.css';

type Press = (event: MouseEvent<HTMLElement>) => void;

export interface AlertViewProps {
  isOpen: boolean;
  title?: string;
  /** A higher title scrolls. */
  titleMaxHeight?: number | string;
  message?: string;
  /** A button without a title isn't shown. */
  cancelTitle?: string;
  confirmTitle?: string;
  confirmLoading?: boolean;
  /** For what can't be undone: the confirm button is red, and Enter alone doesn't press it. */
  danger?: boolean;
  onCancel?: Press;
  onConfirm?: Press;
  /** If missing, Escape does the same as the cancel button. */
  onEscape?: () => void;
}

interface AlertFrameProps extends Omit<AlertViewProps, 'message'> {
  className?: string;
  mark?: ReactNode;
  message?: ReactNode;
}

function AlertFrame({ title, cancelTitle, confirmTitle, confirmLoading, ...props }: AlertFrameProps) {
  const cancelButton = useRef<HTMLButtonElement>(null);
  const message = useId();
  const press = (run?: Press): Press => {
    return event => {
      event.preventDefault();
      run?.(event);
    };
  };
  return (
    <BaseModal
      isOpen={props.isOpen}
      className={`alert ${props.className ?? ''}`}
      contentLabel={title}
      describedBy={props.message ? message : undefined}
      onEscape={props.onEscape ?? (() => cancelButton.current?.click())}
    >
      {props.mark}
      {title && (
        <div className="alert-title" style={{ maxHeight: props.titleMaxHeight }}>
          {title}
        </div>
      )}
      {props.message && (
        <div id={message} className="alert-message">
          {props.message}
        </div>
      )}
      <div className={`footer ${cancelTitle && confirmTitle ? 'footer-between' : 'footer-center'}`}>
        {cancelTitle && (
          <Button ref={cancelButton} disabled={confirmLoading} onClick={press(props.onCancel)}>
            {cancelTitle}
          </Button>
        )}
        {confirmTitle && (
          <Button type="primary" danger={props.danger} loading={confirmLoading} onClick={press(props.onConfirm)}>
            {confirmTitle}
          </Button>
        )}
      </div>
    </BaseModal>
  );
}

/** Asks for a confirmation; its owner closes it in the buttons' handlers. */
export const AlertView = (props: AlertViewProps) => <AlertFrame {...props} />;

interface MarkedAlertViewProps extends AlertViewProps {
  alertType?: 'confirm' | 'info' | 'warning' | 'error';
  /** Drawn in place of `message`. */
  messageRender?: () => ReactNode;
}

/** The same with a mark that shows how serious it is. */
export function MarkedAlertView({ alertType = 'confirm', messageRender, ...props }: MarkedAlertViewProps) {
  const message = messageRender ? messageRender() : props.message;
  return (
    <AlertFrame
      {...props}
      message={message}
      className={`alert-marked ${message ? '' : 'alert-marked-short'}`}
      mark={<StateMark kind={alertType} />}
    />
  );
}
