import type { Message } from '../../../shared/records';
import { serverTime } from '../../../shared/serverClock';
import { hasFailed, isSent, isWithFile, secrecyOf } from '../../services/messages';
import { getMyLocalTenantConfig, getUid } from '../../services/session';
import type { ActiveChannel } from '../../store';
import { canWrite } from '../../store/chat/canWrite';

/** The server allows recalling for two minutes. The menu offers it a little shorter, so that nobody is refused. */
const RECALL_MS = 115_000;

/** Messages of these types have no menu. Nor have those that are deleted after reading, for their reader. */
const WITHOUT_MENU = ['extended/card', 'text/markdown', 'media/voice', 'extended/complex-message'];

export type Action =
  'copy' | 'recall' | 'delete' | 'saveAs' | 'forward' | 'select' | 'reply' | 'collect' | 'showInFolder' | 'ask';

/** The actions that a message's menu offers. Some are disabled, because its file isn't there or it wasn't sent. */
export function actionsFor(message: Message, channel: ActiveChannel, hasAssistant: boolean) {
  const { type, content, creationDate, from } = message;
  const { enable_image_send, enable_file_send } = getMyLocalTenantConfig();
  const me = getUid();
  const isOwn = from.user === me;
  const isBurnt = content.messageType === 'text/burn';
  if (WITHOUT_MENU.includes(type) || (isBurnt && !isOwn)) return [];

  const isText = type === 'text/plain';
  const isPicture = type === 'media/image';
  const isFile = type === 'file/regular-file' || type === 'media/video';
  const isReply = type === 'comment/text-plain';
  const isOpen = !secrecyOf(content);
  const isForOthers = isOpen && !(channel.type === 'CAST' && !channel.serviceId);
  const isAllowed = isPicture ? enable_image_send !== 0 : type !== 'file/regular-file' || enable_file_send !== 0;
  const canForward =
    isForOthers && isAllowed && (isText || isPicture || isFile || isReply || type === 'extended/links');

  const wasSent = isSent(message);
  const isHere = Boolean(message.localPath);
  const canBeCopied = wasSent && isWithFile(message);
  const actions: ['line' | Action, isOffered: boolean, isPossible?: boolean][] = [
    ['copy', isText || isReply || isPicture || isFile, isText || isReply || isHere],
    ['line', true],
    ['recall', !channel.serviceId && isOwn && wasSent && serverTime() - creationDate < RECALL_MS],
    ['delete', hasFailed(message)],
    ['saveAs', isPicture || isFile, wasSent && isHere],
    ['forward', canForward, canBeCopied],
    ['select', canForward, canBeCopied],
    ['reply', isForOthers && (isText || isPicture || isFile) && canWrite(channel, me), wasSent],
    ['collect', canForward && !isReply && !(isText && content.message), canBeCopied],
    ['showInFolder', isFile, wasSent && isHere],
    ['line', true],
    ['ask', hasAssistant && isText && isOpen],
  ];
  return actions.flatMap(([action, isOffered, isPossible = true]) => {
    if (!isOffered) return [];
    return action === 'line' ? action : { action, isPossible };
  });
}
