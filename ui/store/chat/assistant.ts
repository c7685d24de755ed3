import { desktop } from '../../../desktop/page';
import type { AppTheme, Message } from '../../../shared/records';
import { LiveValue } from '../../services/live';
import { logger } from '../../services/logger';
import { pause } from '../../services/utils/waiting';
import type { Work } from '..';

const RESIZE_MS = 250;

/** While this is true the main page keeps its width, so that nothing in it moves while the window is resized. */
export const isPageHeld = new LiveValue(false);

/** Gives the window room for the assistant, or takes it back. */
async function resizeWindow(order: 'showAssistantPanel' | 'hideAssistantPanel', resized: () => void) {
  const theme = { appTheme: (localStorage.getItem('appTheme') || 'light') as AppTheme };
  isPageHeld.set(true);
  try {
    await desktop.call('changeMainBackground', theme);
    if ((await desktop.call(order, theme)) === 'success') resized();
    else logger.error('渲染进程未收到成功通知----showAiAgent窗口大小调整出错');
    await pause(RESIZE_MS);
  } finally {
    isPageHeld.set(false);
    desktop.tell('restoreMainBackground', theme);
  }
}

/** Opens the assistant beside the conversation, in a window that grows by its width, and hands it a message. */
export const openAssistant =
  (message?: Message): Work =>
  async (dispatch, getState) => {
    // `atAIAssistance` makes it a new question also when the same message is handed over again.
    const show = () =>
      dispatch({ type: 'SHOW_ASSISTANT', isShow: true, msg: message && { ...message, atAIAssistance: Date.now() } });
    if (!getState().chat.isAssistantShown) await resizeWindow('showAssistantPanel', show);
    else if (message) show();
  };

export const closeAssistant = (): Work => async (dispatch, getState) => {
  if (!getState().chat.isAssistantShown) return;
  await resizeWindow('hideAssistantPanel', () => void dispatch({ type: 'SHOW_ASSISTANT', isShow: false }));
};
