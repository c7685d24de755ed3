import { Button } from 'antd';
import { type ComponentProps, type ComponentType, useState } from 'react';
import { alertManager } from '../../services/alertManager';
import { openDialog } from '../../services/dialogs';
import { openMenu } from '../../services/menu';
import { Toast } from '../../services/toast';
import { useText } from '../../texts';
import { AlertView, MarkedAlertView } from '../../widgets/AlertView';
import { BaseModal } from '../../widgets/BaseModal';
import { SearchInput } from '../../widgets/SearchInput';

/** A button for each form of a dialog; every button in the dialog closes it. */
function Openers<Props extends object>({ forms, View }: { forms: Record<string, Props>; View: ComponentType<Props> }) {
  const [open, setOpen] = useState<string>();
  const close = () => setOpen(undefined);
  return (
    <div className="row">
      {Object.entries(forms).map(([name, props]) => (
        <span key={name}>
          <Button onClick={() => setOpen(name)}>{name}</Button>
          <View {...props} isOpen={open === name} onCancel={close} onConfirm={close} onEscape={close} />
        </span>
      ))}
    </div>
  );
}

function useForms() {
  const text = useText();
  const closed = { isOpen: false, confirmTitle: text('sure') };
  const question = { ...closed, title: text('logout'), message: text('logoutConfirm'), cancelTitle: text('cancel') };
  return {
    question,
    'no message': { ...question, message: undefined },
    'one button': { ...closed, title: text('identityInvalid'), message: text('loginPasswordExpired') },
    danger: { ...question, danger: true },
    busy: { ...question, confirmLoading: true },
    long: {
      ...question,
      title: question.message.repeat(8),
      titleMaxHeight: 72,
      message: question.message.repeat(20),
    },
  };
}

export const AlertViews = () => <Openers forms={useForms()} View={AlertView} />;

export function AlertViewsWithMark() {
  const { question, 'one button': notice, 'no message': short, long } = useForms();
  const text = useText();
  const refusal = [text('deviceCheckFailed', { enterprise: 'Acme (North)' }), text('loginToAnotherEnterprise')].join();
  const forms: Record<string, ComponentProps<typeof MarkedAlertView>> = {
    confirm: question,
    info: { ...notice, alertType: 'info', message: refusal },
    warning: { ...question, alertType: 'warning' },
    error: { ...notice, alertType: 'error' },
    short,
    'long text': long,
    'own view': { ...question, messageRender: () => <a href="#message">{question.message}</a> },
  };
  return <Openers forms={forms} View={MarkedAlertView} />;
}

export const BaseModals = () => (
  <Openers
    View={BaseModal}
    forms={{ 'any content': { isOpen: false, contentLabel: 'Example', children: <SearchInput className="example" /> } }}
  />
);

/** Dialogs can be opened by their name from anywhere. */
export const OpenedByName = () => (
  <div className="row">
    <Button onClick={() => void openDialog('confirm', { title: '退出群聊？', message: '退出后不再接收此群消息。' })}>
      question
    </Button>
    <Button
      onClick={({ nativeEvent }) =>
        openMenu(nativeEvent, [
          { text: 'Feedback', run: () => void openDialog('feedback', {}) },
          'line',
          { text: 'Not now', isDisabled: true, run: () => {} },
        ])
      }
    >
      menu
    </Button>
  </div>
);

export function Toasts() {
  const text = useText();
  return (
    <div className="row">
      <Button onClick={() => Toast.showTextWithKey('feedbackSuccess')}>by key</Button>
      <Button onClick={() => Toast.showSuccess(text('feedbackSuccess'))}>success</Button>
      <Button onClick={() => Toast.showError(text('feedbackFailed'))}>error</Button>
      <Button onClick={() => Toast.showLoading(text('downloading'), 'example')}>loading</Button>
      <Button onClick={() => Toast.hideToast('example')}>hide</Button>
    </div>
  );
}

export function Alerts() {
  const text = useText();
  return (
    <div className="row">
      {(['info', 'warning', 'error', 'success'] as const).map(type => (
        <Button key={type} onClick={() => alertManager.alert(text('feedbackContentRequired'), type)}>
          {type}
        </Button>
      ))}
      <Button
        onClick={() =>
          alertManager.alert(text('logoutConfirm').repeat(5), 'warning', { timeout: 'none', position: 'bottom' })
        }
      >
        long, below, stays
      </Button>
      <Button onClick={() => alertManager.closeAllAlert()}>close</Button>
    </div>
  );
}
