import type { Message } from '../../../shared/records';
import { hasFailed, isSent, secrecyOf } from '../../services/messages';
import { getMyLocalTenantConfig, getUid } from '../../services/session';
import type { ActiveChannel } from '../../store';
import { canWrite } from '../../store/chat/canWrite';

/** Two minutes long the server takes a message back; nobody shall choose that in its last seconds and be refused. */
const RECALL_MS = 115_000;

/** Cards of the company's apps, recordings and merged forwards have no menu, and what is to be burnt has none for its reader. */
const WITHOUT_MENU = ['extended/card', 'text/markdown', 'media/voice', 'extended/complex-message'];

export type Action =
  'copy' | 'recall' | 'delete' | 'saveAs' | 'forward' | 'select' | 'reply' | 'collect' | 'showInFolder' | 'ask';

/** What can be done with a message, and what only looks so because its file isn't here or it isn't sent. */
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
  const actions: ['line' | Action, isOffered: boolean, isPossible?: boolean][] = [
    ['copy', isText || isReply || isPicture || isFile, isText || isReply || isHere],
    ['line', true],
    ['recall', !channel.serviceId && isOwn && wasSent && Date.now() - creationDate < RECALL_MS],
    ['delete', hasFailed(message)],
    ['saveAs', isPicture || isFile, wasSent && isHere],
    ['forward', canForward, wasSent],
    ['select', canForward, wasSent],
    ['reply', isForOthers && (isText || isPicture || isFile) && canWrite(channel, me), wasSent],
    ['collect', canForward && !isReply && !(isText && content.message), wasSent],
    ['showInFolder', isFile, wasSent && isHere],
    ['line', true],
    ['ask', hasAssistant && isText && isOpen],
  ];
  return actions.flatMap(([action, isOffered, isPossible = true]) => {
    if (!isOffered) return [];
    return action === 'line' ? action : { action, isPossible };
  });
}
