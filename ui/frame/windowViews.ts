import type { ComponentType } from 'react';
import type { WindowProps, WindowType } from '../../shared/records';

/** `props` is what the window was opened with; its fields depend on the window's type. */
export type WindowView = ComponentType<WindowProps>;

const plain = () => import('./PlainWindow');

/** What each type of window shows, loaded by that window alone. "settings" has no view and stays with the loading view. */
const views: Partial<Record<WindowType, () => Promise<{ default: WindowView }>>> = {
  signIn: () => import('../signin'),
  main: () => import('./MainWindowRoot'),
  image: plain,
  previewImage: plain,
  videoPlayer: plain,
  chatHistory: plain,
  complexMessageWindow: plain,
  favoriteChatMsgDetailWindow: plain,
  screenCapture: plain,
  checkupdate: plain,
  linkview: plain,
  appSettings: plain,
  webAppSmallWindow: plain,
  intelligentAssistant: plain,
};

export async function loadView({ type, props }: WindowProps) {
  const isSignIn = type === 'main' && !props.isSignedIn;
  const view = await views[isSignIn ? 'signIn' : type]?.();
  if (isSignIn) void views.main?.(); // so that it is there when its user is
  return view?.default;
}
