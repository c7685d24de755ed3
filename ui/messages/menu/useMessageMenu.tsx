import { createContext, type RefObject, useContext } from 'react';
import type { Message } from '../../../shared/records';
import type { ChatFooterView } from '../../composer';
import { KnowledgeCommandIcon } from '../../icons';
import { openDialog, type Place } from '../../services/dialogs';
import { RequestError } from '../../services/http/requests';
import { logger } from '../../services/logger';
import { openMenu } from '../../services/menu';
import { MessageApi } from '../../services/messages';
import { Toast } from '../../services/toast';
import { useAppDispatch, type Work } from '../../store';
import { showAiAgentAction } from '../../store/chat/aiAgent';
import { deleteMsg, enterMultipleSelectionModeTask, recallMsg } from '../../store/chat/messageActions';
import { type MessageKey, useText } from '../../texts';
import { type Action, actionsFor } from './actionsFor';
import { copyMessage } from './copyMessage';
import { saveMessageFile, showInFolder } from './messageFiles';

/** Where replies to the messages around are written. */
export const ReplyEditor = createContext<RefObject<ChatFooterView | null>>({ current: null });

const labels: Record<Action, MessageKey> = {
  copy: 'copy',
  recall: 'recall',
  delete: 'delete',
  saveAs: 'saveAs',
  forward: 'forward',
  select: 'MultipleSelection',
  reply: 'comment',
  collect: 'favorites',
  showInFolder: 'showInFinder',
  ask: 'ai_assistance',
};

/** Keeps a message among the user's favorites. */
const collect =
  (message: Message): Work =>
  async (_, getState) => {
    const { activeChannel } = getState().chat;
    if (!activeChannel) return;
    try {
      const { id, title, name } = activeChannel;
      await MessageApi.collectSingleChatMessages(id, title || name, message);
      Toast.showTextWithKey('favoritesSuccess');
    } catch (error) {
      logger.error('ChatContent/collect', error);
      const isFull = error instanceof RequestError && error.code === 'FavoriteMaxLimitExceeded';
      Toast.showTextWithKey(isFull ? 'favorite_max_limit_exceeded' : 'favoritesFail');
    }
  };

/** Opens the menu of a message at a point, with what can be done with it at this moment. */
export function useMessageMenu(message: Message) {
  const text = useText();
  const dispatch = useAppDispatch();
  const editor = useContext(ReplyEditor);

  const runs: Record<Action, (marked: string) => unknown> = {
    copy: marked => copyMessage(message, marked),
    recall: () => dispatch(recallMsg(message)),
    delete: () => dispatch(deleteMsg(message)),
    saveAs: () => saveMessageFile(message),
    forward: () => openDialog('forward', { messages: [message] }),
    select: () => dispatch(enterMultipleSelectionModeTask(true, message)),
    reply: () => editor.current?.setReplyInfo(message),
    collect: () => dispatch(collect(message)),
    showInFolder: () => showInFolder(message),
    ask: () => dispatch(showAiAgentAction(message)),
  };
  return (place: Place) =>
    dispatch((_, getState) => {
      const { activeChannel, configInfo } = getState().chat;
      if (!activeChannel) return;
      const marked = getSelection()?.toString() ?? ''; // the menu takes the focus, and the mark with it
      const items = actionsFor(message, activeChannel, Boolean(configInfo?.EnableAiAgent)).map(item =>
        item === 'line'
          ? item
          : {
              text: text(labels[item.action]),
              icon: item.action === 'ask' && <KnowledgeCommandIcon width={16} color="--Ic08" />,
              isDisabled: !item.isPossible,
              run: () => void runs[item.action](marked),
            },
      );
      openMenu(place, items);
    });
}
