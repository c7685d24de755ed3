import { useMemo } from 'react';
import { useLive } from '../services/live';
import { messagesIn, recalled } from '../services/messages';
import type { WindowView } from '../services/windowManager';
import { useText } from '../texts';
import { FaceText } from '../widgets/ListFaces';
import { useWindowTitle } from '../widgets/useWindowTitle';
import { MessageEntries } from './MessageEntry';
import { WindowFrame } from './WindowFrame';

/** Shows the messages of a merged forward. */
export const ComplexMessageWindow: WindowView<'complexMessageWindow'> = ({ input }) => {
  const text = useText();
  const messages = useMemo(() => messagesIn(input.content?.messageList, input.channel, input.id), [input]);
  const isRecalled = useLive(recalled, input.id);
  useWindowTitle(text('chatHistory'));
  return (
    <WindowFrame title={text('mergeForwardChatHistory')}>
      {isRecalled ? (
        <FaceText text={text('thisMessageRecalled')} />
      ) : (
        <MessageEntries key={input.id} messages={messages} place="merged" />
      )}
    </WindowFrame>
  );
};
