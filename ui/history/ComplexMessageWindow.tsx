import { useEffect, useMemo } from 'react';
import { messagesIn } from '../services/messages';
import type { WindowView } from '../services/windowManager';
import { useText } from '../texts';
import { MessageEntries } from './MessageEntry';
import { WindowFrame } from './WindowFrame';

/** The messages of a merged forward. */
export const ComplexMessageWindow: WindowView<'complexMessageWindow'> = ({ input }) => {
  const text = useText();
  const messages = useMemo(() => messagesIn(input.content?.messageList, input.channel), [input]);
  useEffect(() => {
    document.title = '聊天记录';
  }, []);
  return (
    <WindowFrame title={text('mergeHorwardChatHistory')}>
      <MessageEntries key={input.id} messages={messages} place="merged" />
    </WindowFrame>
  );
};
