import { useEffect, useState } from 'react';
import { type Message, toMessage } from '../../../shared/records';
import { logger } from '../../services/logger';
import { messageManager, onPushes, readPayload } from '../../services/messages';

/**
 * The message that a forwarded reply brings along. Its id is made from the reply's: with the one that its sender names it
 * could take the place of another message.
 */
function quotedIn(reply: Message): Message {
  const { id, channel, creationDate } = reply;
  const { parentMsgSender: user, msgType: type, content } = readPayload(reply);
  return toMessage({ id: `${id}_quoted`, channel, creationDate, type, content, from: { user } }, '');
}

/** The message that a reply answers: undefined until it is known, null where nobody has it any more. */
export function useQuoted(reply: Message) {
  const [quoted, setQuoted] = useState<Message | null>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a reply never answers another message
  useEffect(() => {
    let isShown = true;
    const find = async () =>
      reply.type === 'text/plain' ? quotedIn(reply) : messageManager.getMsg(String(reply.content.message));
    const look = () =>
      void find()
        .catch(error => logger.warn('the message that a reply answers is gone', error))
        .then(found => isShown && setQuoted(found ?? null));
    look();
    const id = reply.type === 'text/plain' ? undefined : reply.content.message;
    const stop = onPushes(pushes => {
      if (pushes.some(push => push.kind === 'recall' && push.id === id)) look();
    });
    return () => {
      isShown = false;
      stop();
    };
  }, [reply.id]);
  return quoted;
}
