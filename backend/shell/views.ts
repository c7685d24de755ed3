import type { Bridge, Desktop, DesktopWindow, HostedView } from '../../desktop/types';
import type { Handlers, ViewContract, WholeContract } from '../../shared/contract';

type Step = WholeContract['events']['viewChanged']['step'];

/** The page that has sent a request: its site as the browser reports it, and the view that shows it. */
export interface HostedPage {
  view: HostedView;
  origin: string;
  host: DesktopWindow;
  isAssistant: boolean;
}
/** Answers the requests of hosted pages. */
export type AppBridge = (name: string, data: unknown, from: HostedPage) => unknown;

/** Lets our pages embed hosted ones, and tells them about loading, titles and errors. */
export function viewHandlers(
  desktop: Desktop,
  appBridge: AppBridge,
  nameOwnSite: (address: string) => void,
): Handlers<ViewContract, DesktopWindow> {
  const views = new WeakMap<DesktopWindow, Map<string, HostedView>>();

  function follow(view: HostedView, host: DesktopWindow) {
    const tell = (step: Step, failure?: { code: string; url: string }) => {
      const { id, url, title, isLoading, canGoBack, canGoForward } = view;
      host.tell('viewChanged', { id, url, title, isLoading, canGoBack, canGoForward, step, failure });
    };
    for (const step of ['loading', 'ready', 'stopped', 'title', 'address'] as const) view.on(step, () => tell(step));
    view.on('failed', (code, url) => tell('failed', { code, url }));
    view.on('unwanted', () => host.tell('closeTab', view.id));
    const own = views.get(host) ?? new Map<string, HostedView>();
    views.set(host, own.set(view.id, view));
    view.on('closed', () => void (own.get(view.id) === view && own.delete(view.id)));
  }
  const find = (host: DesktopWindow, id: string) => views.get(host)?.get(id);

  return {
    tells: {
      steerView: ({ id, to }, host) => {
        const steered = find(host, id)?.[to]();
        steered?.catch(() => {}); // the page has gone meanwhile
      },
    },
    calls: {
      openView: async ({ id, url, script, bridge: kind, isOwn }, host) => {
        if (isOwn) nameOwnSite(url);
        if (!find(host, id)) {
          const bridge: Bridge = (name, data, from) => {
            if (!kind) throw new Error(`nobody answers ${name}`);
            return appBridge(name, data, { ...from, host, isAssistant: kind === 'assistant' });
          };
          follow(await desktop.openView(host, id, { bridge, script }), host);
        }
        await find(host, id)?.open(url);
        return undefined;
      },
      leaveViews: async ({ id }, host) => (id ? ((await find(host, id)?.mayLeave()) ?? true) : desktop.mayLeave()),
      runInView: ({ id, script }, host) => find(host, id)?.run(script),
    },
    callsNow: {},
  };
}
