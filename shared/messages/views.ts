import type { HostedViewState } from '../records';

/** Pages of other sites, shown in frames of ours. A view is known by the id of its `iframe`. */
export type ViewMessages = {
  tells: {
    /** "close" removes the frame as well: its page may hang, and would live on without it. */
    'steer-view': { id: string; to: 'back' | 'forward' | 'reload' | 'close' };
  };
  calls: {
    /**
     * Opens a web address in a frame without `src`. `script` runs in each of its pages before their own; they find the
     * id as `webviewId`. Only pages with a `bridge` can ask the program anything, and what the assistant's page is told
     * no app hears. `isOwn` says that the enterprise's own server has named the address. Hide the frame by its style: one that is moved in the document loads anew.
     */
    'open-view': { data: { id: string; url: string; script?: string; bridge?: 'app' | 'assistant'; isOwn?: boolean } };
    /** The value of a script in the view's page, which must be plain data. */
    'run-in-view': { data: { id: string; script: string }; answer: unknown };
  };
  callsNow: object;
  events: {
    /** Each step of a view in this window; `failure` says why an address could not be shown. */
    'view-changed': HostedViewState & {
      id: string;
      step: 'loading' | 'ready' | 'stopped' | 'title' | 'address' | 'failed';
      failure?: { code: string; url: string };
    };
  };
};
