import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { desktop } from '../../../desktop/page';
import type { AllMessages } from '../../../shared/messages';
import { logger } from '../../services/logger';
import { quonScript } from './quonPluginMgr';

export type HostedPageChange = Omit<AllMessages['events']['view-changed'], 'id'>;

export interface HostedPage {
  id: string;
  open(url: string): void;
  go(to: 'back' | 'forward' | 'reload'): void;
  /** The value of a script in the page; undefined where it fails. */
  run(script: string): Promise<unknown>;
}

export interface HostedPageOptions {
  /** The first address; for another first address the component needs another key. */
  src: string;
  /** Of its frame, for those who can't see it. */
  title: string;
  /** Without one the page can't ask the program for anything. */
  bridge?: 'app' | 'assistant';
  /** The enterprise's own records name the first address: its site may use microphone and camera, and have the token. */
  mayRecord?: boolean;
}

/** Puts a page of another site into `holder`, as long as the component is there. */
export function useHostedPage(
  { src, title, bridge, mayRecord }: HostedPageOptions,
  heard: (change: HostedPageChange) => void,
) {
  const holder = useRef<HTMLDivElement>(null);
  const [id] = useState(() => crypto.randomUUID());
  const hear = useEffectEvent(heard);
  const fail = (code: string, url: string) =>
    heard({
      ...{ step: 'failed', failure: { code, url } },
      ...{ url, title: '', isLoading: false, canGoBack: false, canGoForward: false },
    });
  const page: HostedPage = {
    id,
    open: url =>
      void desktop
        .call('open-view', { id, url, bridge, script: bridge && quonScript, isOwn: mayRecord && url === src })
        .catch(({ message }: Error) => fail(message, url)),
    go: to => desktop.tell('steer-view', { id, to }),
    // What it says about the script may hold a password.
    run: script =>
      desktop.call('run-in-view', { id, script }).catch(() => logger.warn('a script of ours failed in a page')),
  };
  const begin = useEffectEvent((frame: HTMLIFrameElement) => {
    const { origin } = mayRecord && URL.canParse(src) ? new URL(src) : {};
    // Many sites are named by http and answer by https.
    const site = origin && `${origin} ${origin.replace('http:', 'https:')}`;
    frame.allow = `clipboard-write *; fullscreen *; ${site ? `microphone ${site}; camera ${site}` : ''}`;
    holder.current?.append(frame);
    if (document.activeElement === document.body) frame.focus(); // in a window that shows nothing else
    page.open(src);
  });

  useLayoutEffect(() => {
    const frame = document.createElement('iframe');
    frame.id = id;
    const stopListening = desktop.on('view-changed', change => change.id === id && hear(change));
    begin(frame);
    return () => {
      stopListening();
      // Without its frame a page that hangs would live on: the desktop ends the page first, and then removes the frame.
      frame.hidden = true;
      document.body.moveBefore(frame, null);
      desktop.tell('steer-view', { id, to: 'close' });
    };
  }, [id]);

  useEffect(() => {
    (holder.current?.firstElementChild as HTMLIFrameElement).title = title;
  }, [title]);

  return { holder, page };
}
