/*
 * Draws modal alerts with an optional title, a message and up to two buttons. AlertView and
 * AlertViewV1 hand their props on to AlertFrame, which does the layout; they differ in class
 * names, in the mark and in how the message is made. Nothing here keeps the open state: `isOpen`
 * comes from the owner, and a click only reaches the owner's handler, so the alert stays until the
 * owner changes `isOpen`.
 */
import { Button } from 'antd';
import { type MouseEvent, type ReactNode, useRef } from 'react';
import { BaseModal } from './BaseModal';
import { StateMark } from './StateMark';
import './AlertView.css';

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
  onCancel?: (event: MouseEvent<HTMLElement>) => void;
  onConfirm?: (event: MouseEvent<HTMLElement>) => void;
}

interface AlertFrameProps extends AlertViewProps {
  className: string;
  mark?: ReactNode;
  messageView?: ReactNode;
  cancelClass?: string;
  confirmClass?: string;
}

function AlertFrame(props: AlertFrameProps) {
  const { title, cancelTitle, confirmTitle, confirmLoading } = props;
  // Escape clicks the real cancel button, so it takes the same path as the mouse. Without
  // `cancelTitle` there is no button and the ref is null, so Escape does nothing; while
  // `confirmLoading` is set the button is disabled and ignores the click too.
  const cancelButton = useRef<HTMLButtonElement>(null);
  // Wraps an owner's handler, which may be missing: the button's default action is prevented
  // either way.
  const press = (run?: (event: MouseEvent<HTMLElement>) => void) => (event: MouseEvent<HTMLElement>) => {
    event.preventDefault();
    run?.(event);
  };
  return (
    <BaseModal
      isOpen={props.isOpen}
      className={props.className}
      contentLabel={title}
      onEscape={() => cancelButton.current?.click()}
    >
      {props.mark}
      {title && (
        <div className="nrv-alert-title" style={{ maxHeight: props.titleMaxHeight }}>
          {title}
        </div>
      )}
      {props.messageView}
      <div className={`footer ${cancelTitle && confirmTitle ? 'footer_between' : 'footer_center'}`}>
        {cancelTitle && (
          <Button
            ref={cancelButton}
            className={props.cancelClass}
            disabled={confirmLoading}
            onClick={press(props.onCancel)}
          >
            {cancelTitle}
          </Button>
        )}
        {confirmTitle && (
          <Button
            type="primary"
            className={props.confirmClass}
            loading={confirmLoading}
            onClick={press(props.onConfirm)}
          >
            {confirmTitle}
          </Button>
        )}
      </div>
    </BaseModal>
  );
}

/**
 * A missing or empty message is returned as it is, and React draws nothing for it, so no empty box
 * is left.
 */
const messageOf = (message?: string) => message && <div className="nrv-alert-message">{message}</div>;

/** Asks for a confirmation; its owner closes it in the buttons' handlers. */
export function AlertView(props: AlertViewProps) {
  return (
    <AlertFrame
      {...props}
      className={`nrv-alert-view ${props.message ? '' : 'nrv-alert-nomessage-view'}`}
      messageView={messageOf(props.message)}
    />
  );
}

interface AlertViewV1Props extends AlertViewProps {
  alertType?: 'confirm' | 'info' | 'warning' | 'error';
  /** Drawn in place of `message`. */
  messageRender?: () => ReactNode;
}

/** The same with a mark that tells how serious it is. */
export function AlertViewV1({ alertType = 'confirm', messageRender, ...props }: AlertViewV1Props) {
  // A given `messageRender` counts as a message without being called, even if it then returns
  // nothing.
  const hasMessage = Boolean(props.message || messageRender);
  return (
    <AlertFrame
      {...props}
      className={`nrv-alert-view-v1 ${hasMessage ? '' : 'nrv-alert-nomessage-view-v1'}`}
      mark={<StateMark kind={alertType} className={`nrv-alert-${alertType}-icon-view`} />}
      messageView={
        messageRender ? <div className="nrv-alert-message">{messageRender()}</div> : messageOf(props.message)
      }
      cancelClass={`nrv-alert-${alertType}-cancel-btn`}
      confirmClass={`nrv-alert-${alertType}-btn confirm-btn`}
    />
  );
}
