import { Button } from 'antd';
import { type ComponentProps, useState } from 'react';
import { alertManager } from '../../services/alertManager';
import { Toast } from '../../services/toast';
import { AlertView, AlertViewV1 } from '../../shell/widgets/AlertView';

const LONG = '这条消息会从所有人的聊天中移除。This message will be removed for everybody in the conversation. '.repeat(
  8,
);

const alertViews: Record<string, ComponentProps<typeof AlertView>> = {
  question: {
    isOpen: true,
    title: '退出登录？',
    message: '未发送的草稿会保留在这台电脑上。',
    cancelTitle: '取消',
    confirmTitle: '退出',
  },
  'without message': { isOpen: true, title: 'Leave this group?', cancelTitle: 'Cancel', confirmTitle: 'Leave' },
  'one button': { isOpen: true, title: '登录已过期', message: '请重新登录。', confirmTitle: '确定' },
  busy: {
    isOpen: true,
    title: 'Remove the device?',
    cancelTitle: 'Cancel',
    confirmTitle: 'Remove',
    confirmLoading: true,
  },
  long: {
    isOpen: true,
    title: LONG,
    titleMaxHeight: 72,
    message: LONG.repeat(3),
    cancelTitle: 'Cancel',
    confirmTitle: 'OK',
  },
};

function Openers<Props extends object>({
  views,
  View,
}: {
  views: Record<string, Props>;
  View: React.ComponentType<Props>;
}) {
  const [open, setOpen] = useState<string>();
  const close = () => setOpen(undefined);
  return (
    <div className="row">
      {Object.entries(views).map(([name, props]) => (
        <span key={name}>
          <Button onClick={() => setOpen(name)}>{name}</Button>
          <View {...props} isOpen={open === name} onCancel={close} onConfirm={close} />
        </span>
      ))}
    </div>
  );
}

export const AlertViews = () => <Openers views={alertViews} View={AlertView} />;

const { question, 'without message': short, 'one button': one, long } = alertViews;
export const AlertViewsWithMark = () => (
  <Openers
    View={AlertViewV1}
    views={
      {
        confirm: question,
        info: { ...one, alertType: 'info' },
        warning: { ...question, alertType: 'warning' },
        error: { ...one, alertType: 'error' },
        'no message': short,
        'long text': long,
      } as Record<string, ComponentProps<typeof AlertViewV1>>
    }
  />
);

export const Toasts = () => (
  <div className="row">
    <Button onClick={() => Toast.show('已复制')}>plain</Button>
    <Button onClick={() => Toast.showSuccess('Saved to favorites')}>success</Button>
    <Button onClick={() => Toast.showError('发送失败，请稍后再试')}>error</Button>
    <Button onClick={() => Toast.showLoading('正在创建群聊…', 'gallery')}>loading</Button>
    <Button onClick={() => Toast.hideToast()}>hide</Button>
  </div>
);

export const Alerts = () => (
  <div className="row">
    {(['info', 'warning', 'error', 'success'] as const).map(type => (
      <Button key={type} onClick={() => alertManager.alert(`${type}: 消息含有敏感词`, type)}>
        {type}
      </Button>
    ))}
    <Button onClick={() => alertManager.alert(LONG, 'warning', { timeout: 'none', position: 'bottom' })}>
      long, below, stays
    </Button>
    <Button onClick={() => alertManager.closeAllAlert()}>close</Button>
  </div>
);
