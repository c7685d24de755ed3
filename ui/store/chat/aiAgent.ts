import { desktop } from '../../../desktop/page';
import type { AppTheme, Message } from '../../../shared/records';
import { logger } from '../../services/logger';

import type { Work } from '..';

/** Opens the assistant beside the conversation, in a window that grows by its width, and hands it a message. */
export const showAiAgentAction =
  (message?: Message): Work =>
  async (dispatch, getState) => {
    // Handed over once more, the same message is another question.
    const show = () =>
      dispatch({ type: 'OPEN_AIAGENT', isShow: true, msg: message && { ...message, atAIAssistance: Date.now() } });
    if (getState().chat.showAiAgent) return void show();
    const theme = { appTheme: (localStorage.getItem('appTheme') || 'light') as AppTheme };
    try {
      await desktop.call('changeMainWinBgColor', theme);
      if ((await desktop.call('changeWindowSizeToShowAiAgent', theme)) === 'success') show();
      else logger.error('渲染进程未收到成功通知----showAiAgent窗口大小调整出错');
    } finally {
      desktop.tell('restoreMainWinBgColor', theme);
    }
  };
