import { useEffect, useState } from 'react';
import { ExceptionReporter } from '../services/exceptionReporter';
import { startAnew, useSession } from '../services/session';
import { useText } from '../texts';
import { AlertView } from '../widgets/AlertView';
import { MainFrame } from './MainFrame';

/** Says why the session has ended, and restarts the program once the user has confirmed. */
function ForcedSignOutAlert() {
  const text = useText();
  const reason = useSession(session => session.endReason);
  const [isLeaving, setLeaving] = useState(false);
  return (
    <AlertView
      isOpen={Boolean(reason)}
      title={reason && text(reason)}
      confirmTitle={text('sure')}
      confirmLoading={isLeaving}
      onConfirm={() => {
        setLeaving(true);
        void startAnew();
      }}
    />
  );
}

/** Reports errors that no other code has handled to the developers. */
function useErrorReports() {
  useEffect(() => {
    const report = (errorUrl: string, errorInfo: unknown) => ExceptionReporter.sendException({ errorUrl, errorInfo });
    const onError = ({ message, filename, lineno, colno, error }: ErrorEvent) => {
      const isForeign = message.toLowerCase().includes('script error');
      const place = [`URL: ${filename}`, `Line: ${lineno}`, `Column: ${colno}`, `Error object: ${error}`];
      if (isForeign) report('render process error 1', message);
      else report('render process error 2', [`Message: ${message}`, ...place].join(' - '));
    };
    const onRejection = ({ reason }: PromiseRejectionEvent) =>
      report('render process unhandledrejection', reason?.stack ?? reason);
    addEventListener('error', onError);
    addEventListener('unhandledrejection', onRejection);
    return () => {
      removeEventListener('error', onError);
      removeEventListener('unhandledrejection', onRejection);
    };
  }, []);
}

/** The main window of a signed-in user. */
export default function MainWindowRoot() {
  useErrorReports();
  return (
    <>
      <MainFrame />
      <ForcedSignOutAlert />
    </>
  );
}
