import { logger } from '../../services/logger';
import { messageManager } from '../../services/messages';
import type { Work } from '..';

/** The message whose replies were asked for last. */
let wanted: string | undefined;

/** Shows what was answered to a message; where that can't be had, what stands there stays. */
export const initCommentList =
  (originMsgId: string, channel: string): Work =>
  async dispatch => {
    wanted = originMsgId;
    try {
      const commentList = await messageManager.findComments(originMsgId, channel);
      if (wanted === originMsgId) dispatch({ type: 'LOAD_COMMENTS', originMsgId, commentList });
    } catch (error) {
      logger.error('the replies are missing', error);
    }
  };
