import { useEffect, useState } from 'react';
import type { Message } from '../../../shared/records';
import { logger } from '../../services/logger';
import { messageManager, onPushes } from '../../services/messages';

/** What a forwarded reply brings along of the message that it answers. */
interface TransmitCommentPayload {
  message?: string;
  parentMsgSender: string;
  msgType: string;
  /** JSON text of its content. */
  parentLinkContent: string;
}

const readPayload = ({ id, channel, creationDate, sendState, content }: Message): Message => {
  const { message, parentMsgSender, msgType, parentLinkContent }: TransmitCommentPayload = JSON.parse(
    String(content.message),
  );
  return {
    ...{ id: message || id, type: msgType, channel, creationDate, sendState },
    content: JSON.parse(parentLinkContent),
    from: { user: String(parentMsgSender) },
  };
};

/** The message that a reply answers: undefined until it is known, null where nobody has it any more. */
export function useQuoted(reply: Message) {
  const [quoted, setQuoted] = useState<Message | null>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a reply never answers another message
  useEffect(() => {
    let isShown = true;
    const find = async () =>
      reply.type === 'text/plain' ? readPayload(reply) : messageManager.getMsg(String(reply.content.message));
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
