/*
 * Puts a hosted page into a holder element and lays a cover or a busy sign over it, depending on
 * how far loading has got. Each change that useHostedPage reports goes through the steps table to
 * give the next load state, updates the last failure and address, and is then passed on to the
 * owner. A failed page is opened again by the retry button or when the network returns.
 */
import { Spin } from 'antd';
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useState } from 'react';
import { useText } from '../../texts';
import { FaceText } from '../../widgets/ListFaces';
import { useOwnText } from '../texts';
import { FullScreenBar } from './FullScreenBar';
import { type HostedPage, type HostedPageChange, type HostedPageOptions, useHostedPage } from './useHostedPage';
import './HostedPageFrame.css';

/**
 * "waiting" for the first content, "coming" while the page loads, "there" when it is complete, "empty" if the address
 * was a file to save, "failed" if it can't be shown.
 */
type Load = 'waiting' | 'coming' | 'there' | 'empty' | 'failed';

/**
 * A step without an entry leaves the state as it is.
 */
const steps: Partial<Record<HostedPageChange['step'], (load: Load, change: HostedPageChange) => Load>> = {
  // A page that already shows something stays visible under the busy sign. After "failed" or
  // "empty" the full cover returns.
  loading: load => (load === 'there' || load === 'coming' ? 'coming' : 'waiting'),
  address: load => (load === 'waiting' ? 'coming' : load),
  // A stop that follows a failure must not hide the message. Otherwise a missing address means
  // that no page came.
  stopped: (load, { url }) => (load === 'failed' ? load : url ? 'there' : 'empty'),
  failed: () => 'failed',
};

interface HostedPageFrameProps extends HostedPageOptions {
  failureText: string;
  changed(change: HostedPageChange): void;
  setPageRef: Ref<HostedPage>;
}

/** A web page, with a sign while it loads and a message if that fails. */
export function HostedPageFrame({ failureText, changed, setPageRef, ...options }: HostedPageFrameProps) {
  const text = useText();
  const ownText = useOwnText();
  const [load, setLoad] = useState<Load>('waiting');
  // Kept apart from the current address, because retrying opens the address that failed.
  const [failure, setFailure] = useState({ code: '', url: options.src });
  const [url, setUrl] = useState(options.src);
  const { holder, page } = useHostedPage(options, change => {
    setLoad(load => steps[change.step]?.(load, change) ?? load);
    if (change.failure) setFailure(change.failure);
    if (change.url) setUrl(change.url);
    changed(change);
  });
  // Without a dependency list the ref is set again after every render, so the owner has the
  // current page.
  useImperativeHandle(setPageRef, () => page);

  const isWaiting = load === 'waiting';
  useEffect(() => {
    const frame = document.activeElement;
    if (isWaiting || !(frame instanceof HTMLIFrameElement) || !holder.current?.contains(frame)) return;
    // The focus was set while the frame was empty, so the page hasn't got it yet.
    frame.blur();
    frame.focus();
  }, [isWaiting, holder]);

  const retry = () => page.open(failure.url);
  // Reads the latest failure when called, so the listener needn't be replaced when the address
  // changes.
  const retryOnline = useEffectEvent(retry);
  useEffect(() => {
    // The listener exists only in the failed state, so a returning network doesn't reload a page
    // that works.
    if (load !== 'failed') return undefined;
    const comeBack = () => retryOnline();
    addEventListener('online', comeBack);
    return () => removeEventListener('online', comeBack);
  }, [load]);

  return (
    <div className="hosted-page">
      <div ref={holder} className="hosted-page-frame" />
      <FullScreenBar holder={holder} url={url} />
      {load === 'failed' && (
        <div className="hosted-page-cover">
          <FaceText isFailure text={failureText} action={{ text: text('retry'), run: retry }} />
          <p>{failure.code}</p>
        </div>
      )}
      {load === 'empty' && (
        <div className="hosted-page-cover">
          <FaceText text={ownText('noPage')} />
        </div>
      )}
      {load === 'waiting' && (
        <div className="hosted-page-cover" role="status" aria-label={ownText('loading')}>
          <Spin />
        </div>
      )}
      {load === 'coming' && <div className="hosted-page-busy" role="status" aria-label={ownText('loading')} />}
    </div>
  );
}
