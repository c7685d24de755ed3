import type { KeyboardEvent, MouseEvent, RefObject } from 'react';
import type { Message } from '../../../shared/records';
import type { ChatFooterView } from '../../composer';
import { KnowledgeCommandIcon } from '../../icons';
import { openDialog, type Place } from '../../services/dialogs';
import { openMenu } from '../../services/menu';
import { ContactsService, nameIn } from '../../services/people';
import { getUid } from '../../services/session';
import { useAppDispatch } from '../../store';
import { openAssistant } from '../../store/chat/assistant';
import { canWrite } from '../../store/chat/canWrite';
import { startChat } from '../../store/chat/createChatChannel';
import { addFavorites } from '../../store/chat/favorites';
import { changeSelectionMode, deleteMsg, recallMsg } from '../../store/chat/messageActions';
import { type MessageKey, storedLocale, useText } from '../../texts';
import { rowId } from '../pane/MessagePane';
import { type Action, actionsFor } from './actionsFor';
import { copyMessage } from './copyMessage';
import { markedIn } from './markedText';
import { saveMessageFile, showInFolder } from './messageFiles';

const labels: Record<Action, MessageKey> = {
  copy: 'copy',
  recall: 'recall',
  delete: 'delete',
  saveAs: 'saveAs',
  forward: 'forward',
  select: 'selectMultiple',
  reply: 'comment',
  collect: 'favorites',
  showInFolder: 'showInFolder',
  ask: 'askAiAssistant',
};

/** Opens the menu of a message at the pointer, with the actions that are possible at this moment. */
function useMessageMenu(composer?: RefObject<ChatFooterView | null>) {
  const text = useText();
  const dispatch = useAppDispatch();
  const runs: Record<Action, (message: Message, marked: string) => unknown> = {
    copy: copyMessage,
    recall: message => dispatch(recallMsg(message)),
    delete: message => dispatch(deleteMsg(message)),
    saveAs: saveMessageFile,
    forward: message => openDialog('forward', { messages: [message] }),
    select: message => dispatch(changeSelectionMode(true, message)),
    reply: message => composer?.current?.setReplyInfo(message),
    collect: message => dispatch(addFavorites([message])),
    showInFolder: showInFolder,
    ask: message => dispatch(openAssistant(message)),
  };
  return (message: Message, body: Element | null, place: Place) =>
    dispatch((_, getState) => {
      const { activeChannel, configInfo } = getState().chat;
      if (!activeChannel) return;
      const marked = markedIn(body); // read now, because opening the menu removes the selection
      const items = actionsFor(message, activeChannel, Boolean(configInfo?.EnableAiAgent)).map(item =>
        item === 'line'
          ? item
          : {
              text: text(labels[item.action]),
              icon: item.action === 'ask' && <KnowledgeCommandIcon width={16} color="--Ic08" />,
              isDisabled: !item.isPossible,
              run: () => void runs[item.action](message, marked),
            },
      );
      openMenu(place, items);
    });
}

/** Opens the menu of a sender's picture in a group: write to them, or mention them. */
function useSenderMenu() {
  const text = useText();
  const dispatch = useAppDispatch();
  return ({ from: { user: id, userName } }: Message, place: Place) =>
    dispatch((dispatch, getState) => {
      const { activeChannel } = getState().chat;
      const name = nameIn(storedLocale(), ContactsService.findById(id)) || userName || '';
      const mention = { text: `@ ${name}`, run: () => dispatch({ type: 'MENTION_USER', user: { id, name } }) };
      openMenu(place, [
        { text: text('sendMessage'), run: () => void dispatch(startChat(id)) },
        ...(activeChannel && canWrite(activeChannel, getUid()) ? [mention] : []),
      ]);
    });
}

const RIGHT_BUTTON = 2;

/**
 * The menus of all messages in the open conversation. They are handled in one place, so that the rows need no menu of
 * their own. `composer` is where replies are written.
 */
export function useMenus(composer?: RefObject<ChatFooterView | null>) {
  const dispatch = useAppDispatch();
  const openMessageMenu = useMessageMenu(composer);
  const openSenderMenu = useSenderMenu();
  /** The message of a row; undefined while messages are being selected. */
  const messageOf = (row: Element | null) =>
    dispatch((_, getState) => {
      const { msgList, isSelecting } = getState().chat;
      return isSelecting ? undefined : msgList.find(({ id }) => row?.id === rowId(id));
    });
  /** Opens the menu of the focused message below its text. */
  const openByKey = (row: Element) => {
    const message = messageOf(row);
    const body = row.querySelector('.message-body');
    const { left = 0, bottom = 0 } = body?.getBoundingClientRect() ?? {};
    if (message) openMessageMenu(message, body, { x: left, y: bottom });
  };
  return {
    onContextMenu({ target, clientX: x, clientY: y, button }: MouseEvent) {
      const element = target as Element;
      const message = messageOf(element.closest('.message'));
      if (!message) return;
      const body = element.closest('.message-body');
      if (body) openMessageMenu(message, body, { x, y });
      else if (element.closest('[data-menu]')) openSenderMenu(message, { x, y });
      else if (element.matches('.message') && button !== RIGHT_BUTTON) openByKey(element);
    },
    onKeyDown({ target, key }: KeyboardEvent) {
      if (key === 'Enter' && (target as Element).matches('.message')) openByKey(target as Element);
    },
  };
}
