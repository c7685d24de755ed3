import type { HostedDownload, HostedViewState } from '../records';

/** Pages of other sites, shown in frames of our pages. A view is known by the id of its `iframe`. */
export type ViewContract = {
  tells: {
    /** "close" removes the frame as well, since a page that hangs wouldn't end otherwise. */
    steerView: { id: string; to: 'back' | 'forward' | 'reload' | 'close' };
  };
  calls: {
    /**
     * Opens a web address in a frame without `src`. `script` runs in each of its pages before their own scripts, which
     * find the view's id as `webviewId`. Only pages with a `bridge` can ask the program something; only the assistant's
     * page, with its own bridge, is told of messages. `isOwn` means that the enterprise's server has named the address.
     * To hide the frame use its style: moving it within the document would reload it.
     */
    openView: { data: { id: string; url: string; script?: string; bridge?: 'app' | 'assistant'; isOwn?: boolean } };
    /**
     * Has to be asked before the view's page is closed, or those of all windows: false when its user wants to stay,
     * because something isn't saved.
     */
    leaveViews: { data: { id?: string }; answer: boolean };
    /** Runs a script in the view's page and answers its value, which has to be plain data. */
    runInView: { data: { id: string; script: string }; answer: unknown };
  };
  callsNow: object;
  events: {
    download: HostedDownload;
    /** Reports each step of the window's views. `failure` says why an address can't be shown. */
    viewChanged: HostedViewState & {
      id: string;
      step: 'loading' | 'ready' | 'stopped' | 'title' | 'address' | 'failed';
      failure?: { code: string; url: string };
    };
  };
};
