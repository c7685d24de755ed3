import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { desktop } from '../../../desktop/page';
import type { WholeContract } from '../../../shared/contract';
import { logger } from '../../services/logger';
import { Toast } from '../../services/toast';
import { storedOwnText } from '../texts';
import { quonScript } from './quonScript';

// Heard for as long as the window is there: the page that gave the file may be gone by then. Whoever has cancelled it
// themselves is told as well, since the browser makes no difference.
desktop.on('download', ({ name, step }) =>
  (step === 'saved' ? Toast.showSuccess : Toast.show)(storedOwnText(step, { name })),
);

export type HostedPageChange = Omit<WholeContract['events']['viewChanged'], 'id'>;

export interface HostedPage {
  id: string;
  open(url: string): void;
  go(to: 'back' | 'forward' | 'reload'): void;
  /** False when its user wants to stay, because something isn't saved. */
  mayLeave(): Promise<boolean | undefined>;
  /** Runs a script in the page and answers its value; undefined if it fails. */
  run(script: string): Promise<unknown>;
}

export interface HostedPageOptions {
  /** The first address. To change it, give the component another key. */
  src: string;
  /** The frame's name for screen readers. */
  title: string;
  /** Without it, the page can't send requests to the program. */
  bridge?: 'app' | 'assistant';
  /**
   * Whether the address comes from the enterprise's own records. Its site may then use microphone and camera, and get
   * the token.
   */
  mayRecord?: boolean;
}

/** Shows a page of another site in `holder` for as long as the component exists. */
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
        .call('openView', { id, url, bridge, script: bridge && quonScript, isOwn: mayRecord && url === src })
        .catch(({ message }: Error) => fail(message, url)),
    go: to => desktop.tell('steerView', { id, to }),
    mayLeave: () => desktop.call('leaveViews', { id }),
    // The error isn't logged, because it may quote a password from the script.
    run: script =>
      desktop.call('runInView', { id, script }).catch(() => logger.warn('a script of ours failed in a page')),
  };
  const begin = useEffectEvent((frame: HTMLIFrameElement) => {
    const { origin } = mayRecord && URL.canParse(src) ? new URL(src) : {};
    // Many sites are listed with http, but redirect to https.
    const site = origin && `${origin} ${origin.replace('http:', 'https:')}`;
    frame.allow = `clipboard-write *; fullscreen *; ${site ? `microphone ${site}; camera ${site}` : ''}`;
    holder.current?.append(frame);
    if (document.activeElement === document.body) frame.focus(); // in a window that shows nothing else
    page.open(src);
  });

  useLayoutEffect(() => {
    const frame = document.createElement('iframe');
    frame.id = id;
    const stopListening = desktop.on('viewChanged', change => change.id === id && hear(change));
    begin(frame);
    return () => {
      stopListening();
      // Removing the frame wouldn't end a page that hangs. So the frame is only hidden here, and the desktop ends the
      // page and then removes it.
      frame.hidden = true;
      document.body.moveBefore(frame, null);
      desktop.tell('steerView', { id, to: 'close' });
    };
  }, [id]);

  useEffect(() => {
    // Its "title" would lie over the page as a tooltip wherever the mouse rests when the page comes.
    (holder.current?.firstElementChild as HTMLIFrameElement).ariaLabel = title;
  }, [title]);

  return { holder, page };
}
