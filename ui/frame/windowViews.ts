import type { WindowProps, WindowType } from '../../shared/records';
import type { WindowView } from '../services/windowManager';
import { LoginWindow, preloadPages } from '../signin';

/** What each type of window shows, loaded by that window alone. */
const views: { [Type in Exclude<WindowType, 'settings' | 'appSettings'>]: () => Promise<WindowView<Type>> } = {
  signIn: async () => {
    await preloadPages(); // a version counts as working once its view is drawn, and not just the place for it
    return LoginWindow;
  },
  main: async () => {
    void import('../messages'); // loads the first page at the same time, not after the window's root
    return (await import('./MainWindowRoot')).default;
  },
  image: async () => (await import('../history')).ChatImageWindow,
  previewImage: async () => (await import('../history')).ImagePreviewWindow,
  videoPlayer: async () => (await import('../history')).VideoPlayerWindow,
  chatHistory: async () => (await import('../history')).ChatHistoryWindow,
  complexMessageWindow: async () => (await import('../history')).ComplexMessageWindow,
  favoriteChatMsgDetailWindow: async () => (await import('../history')).FavoriteChatMsgDetailWindow,
  screenCapture: async () => (await import('../composer/capture')).ScreenCaptureView,
  checkUpdate: async () => (await import('../settings')).CheckUpdateWindow,
  linkView: async () => (await import('../apps')).LinkViewWindow,
  webAppSmallWindow: async () => (await import('../apps')).WebAppSmallWindow,
  intelligentAssistant: async () => (await import('../apps')).IntelligentAssistantWindow,
};

/** Begins to load what a window of this type shows first, while it still asks the back end what that is. */
export async function preloadView(type: string) {
  if (type === 'main') await preloadPages();
  else if (Object.hasOwn(views, type)) await views[type as keyof typeof views]();
}

/** After the sign-in the main window shows another view. Its many files would hold up whatever comes before. */
export const preloadNextView = (type: WindowType) => type === 'main' && views.main();

/** Answers undefined for the two types that are never opened: the settings are a page of the main window. */
export async function loadView({ type, props }: WindowProps) {
  if (type === 'settings' || type === 'appSettings') return undefined;
  const isSignIn = type === 'main' && !props.isSignedIn;
  const view = await views[isSignIn ? 'signIn' : type]();
  return view as WindowView<WindowType>;
}
