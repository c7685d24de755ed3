import { Button } from 'antd';
import { useEffect, useState } from 'react';
import { useText } from '../texts';
import { autoLogin, leaveSession } from './entering';
import { requestFailureKey } from './failures';
import { useOwnText } from './texts';
import './AutoLoginView.css';

const PAUSE_MS = 10_000;

/**
 * Shown while an automatic sign-in runs: the same turning sign as before the page was loaded. If no server can be
 * reached, it tries again and again instead of asking for a password.
 */
export function AutoLoginView({ onFail }: { onFail(): void }) {
  const text = useText();
  const ownText = useOwnText();
  const [attempt, setAttempt] = useState(0);
  const [trouble, setTrouble] = useState<unknown>();
  const again = () => setAttempt(count => count + 1);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each attempt
  useEffect(() => {
    const abort = new AbortController();
    const { signal } = abort;
    let next: ReturnType<typeof setTimeout> | undefined;
    /** The back end is about to show the main frame: neither another attempt nor another user may come between. */
    const commit = () => {
      removeEventListener('online', again);
      setTrouble(undefined);
    };
    void autoLogin(signal, commit).then(outcome => {
      if (signal.aborted || outcome === 'in') return;
      if (outcome === 'out') return onFail();
      setTrouble(outcome.trouble);
      next = setTimeout(again, PAUSE_MS);
    });
    addEventListener('online', again, { signal });
    return () => {
      abort.abort();
      clearTimeout(next);
    };
  }, [attempt]);

  return (
    <div className="loading-view" data-title-strip>
      <svg className="global-loading-content" viewBox="0 0 24 24" aria-hidden="true">
        <circle cx="12" cy="12" r="10" />
        <path d="M12 2a10 10 0 0 1 10 10" />
      </svg>
      {trouble !== undefined && (
        <div className="loading-trouble" role="status">
          <p>{text(requestFailureKey(trouble))}</p>
          <p>{ownText('tryingAgain')}</p>
          <Button type="primary" onClick={again}>
            {text('retry')}
          </Button>
          <Button
            onClick={() => {
              leaveSession();
              onFail();
            }}
          >
            {ownText('otherSignIn')}
          </Button>
        </div>
      )}
    </div>
  );
}
