import type { DesktopWindow } from '../../../desktop/types';
import type { OpenWindowRequest, WindowType } from '../../../shared/records';
import { makeRoomForAssistant } from './assistant';
import { bringUp } from './visibility';
import { videoWindowSize } from './windowConfig';
import type { WindowFactory } from './windowFactory';

type Props = Record<string, unknown>;

/**
 * Opens a window or, with `only`, reuses the open one of its type. Answers the id of a new window, or of one that shows
 * another picture.
 */
export async function openWindow(windows: WindowFactory, { type, props = {}, conf, only }: OpenWindowRequest) {
  const open = only ? windows.find(type) : undefined;
  const isOtherApp = type === 'webAppSmallWindow' && open && windows.getProps(open.id)?.props.uri !== props.uri;
  if (open && !isOtherApp) return fill(windows, open, type, props);
  if (isOtherApp) {
    if (!(await open.mayLeave())) return undefined;
    open.destroy();
  }

  const window = windows.create(type, props, conf);
  if (type === 'screenCapture') return undefined;
  if (type === 'linkView') window.maximize();
  bringUp(window);
  return window.id;
}

function fill(windows: WindowFactory, window: DesktopWindow, type: WindowType, props: Props): number | undefined {
  const shown: Props = windows.getProps(window.id)?.props ?? {};
  const { width, height, minWidth, minHeight } = windows.getConfig(type);
  switch (type) {
    case 'image':
    case 'previewImage': {
      if (type === 'image' && window.isMinimized) {
        window.restore();
        break;
      }
      const picture = { width: Number(props.windowWidth), height: Number(props.windowHeight), minWidth, minHeight };
      const windowSize = windows.showReuseWindow(window, picture);
      window.tell('fillWindow', { ...props, windowSize });
      const address = type === 'image' ? 'url' : 'defaultShowUrl';
      if (props[address] === shown[address]) break;
      windows.setProps(window.id, type, props);
      return window.id;
    }
    case 'chatHistory':
    case 'complexMessageWindow':
    case 'favoriteChatMsgDetailWindow':
      window.tell('fillWindow', props);
      windows.showReuseWindow(window, { width, height, minWidth, minHeight });
      windows.setProps(window.id, type, props);
      break;
    case 'videoPlayer':
      window.tell('fillWindow', props);
      windows.showReuseWindow(
        window,
        videoWindowSize(props, windows.desktop.screen.workArea, windows.desktop.platform),
      );
      if (props.id !== shown.id) windows.setProps(window.id, type, props);
      break;
    case 'linkView':
      window.maximize();
      bringUp(window);
      window.tell('showLink', { url: String(props.url) });
      break;
    case 'intelligentAssistant': {
      const main = windows.find('main');
      if (main) window.setBounds(makeRoomForAssistant(main));
      bringUp(window);
      break;
    }
    default:
      bringUp(window);
  }
  return undefined;
}
