import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { desktop } from '../../../desktop/page';
import type { AllMessages } from '../../../shared/messages';
import { quonScript } from './quonPluginMgr';

export type HostedPageChange = Omit<AllMessages['events']['view-changed'], 'id'>;

/**
 * Puts a page of another site into `holder`, as long as the component is there. `src` is its first address: for another
 * first address the component needs another key.
 */
export function useHostedPage(
  src: string,
  bridge: 'app' | 'assistant' | undefined,
  heard: (change: HostedPageChange) => void,
) {
  const holder = useRef<HTMLDivElement>(null);
  const [id] = useState(() => crypto.randomUUID());
  const hear = useEffectEvent(heard);
  const open = (url: string) =>
    void desktop
      .call('open-view', { id, url, bridge, script: bridge && quonScript })
      .catch(({ message: code }: Error) =>
        hear({
          ...{ step: 'failed', failure: { code, url } },
          ...{ url, title: '', isLoading: false, canGoBack: false, canGoForward: false },
        }),
      );
  const begin = useEffectEvent(() => open(src));

  useLayoutEffect(() => {
    const frame = document.createElement('iframe');
    frame.id = id;
    holder.current?.append(frame);
    const stopListening = desktop.on('view-changed', change => change.id === id && hear(change));
    begin();
    return () => {
      stopListening();
      // Without its frame a page that hangs would live on: the desktop ends the page first, and then removes the frame.
      frame.hidden = true;
      document.body.moveBefore(frame, null);
      desktop.tell('steer-view', { id, to: 'close' });
    };
  }, [id]);

  return {
    id,
    holder,
    open,
    go: (to: 'back' | 'forward') => desktop.tell('steer-view', { id, to }),
    run: (script: string) => desktop.call('run-in-view', { id, script }),
  };
}
