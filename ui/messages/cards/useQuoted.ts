import { type ChatMessage, type Message, toMessage } from '../../../shared/records';
import { useLive } from '../../services/live';
import { logger } from '../../services/logger';
import { ChatRefusal, messageManager, readPayload, recalled } from '../../services/messages';
import { useComeBack } from '../../services/useComeBack';
import { useLoading } from '../../services/useLoaded';

/**
 * The message that a forwarded reply contains; one of no known type where it can't be read. It gets an id made from the
 * reply's: with the original's id it could replace another message.
 */
function quotedIn(reply: Message) {
  const { id, channel, creationDate } = reply;
  const make = (said: Pick<ChatMessage, 'type' | 'content' | 'from'>) =>
    toMessage({ id: `${id}_quoted`, channel, creationDate, ...said }, '');
  try {
    const { parentMsgSender: user, msgType: type, content } = readPayload(reply);
    return { ...make({ type, content, from: { user } }), type };
  } catch (error) {
    logger.warn('a forwarded reply lacks what it answers', error);
    return make({ type: 'unreadable', content: {} });
  }
}

/** The message that a reply answers; undefined while it is being loaded, null if it can't be had any more. */
export function useQuoted(reply: Message) {
  const id = reply.type === 'text/plain' ? undefined : reply.content.message;
  const isRecalled = useLive(recalled, id);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a reply never answers another message
  const { loaded, state, retry } = useLoading(async () => {
    try {
      return id ? await messageManager.getMsg(id) : quotedIn(reply);
    } catch (error) {
      // Not an answer of the server, so the message may still exist.
      if (!(error instanceof ChatRefusal) || error.isUndecided) throw error;
      logger.warn('the message that a reply answers is gone', error);
      return null;
    }
  }, [reply.id, isRecalled]);
  useComeBack(state === 'error', retry);
  return loaded;
}
