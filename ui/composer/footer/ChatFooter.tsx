import type { Ref } from 'react';
import type { Message } from '../../../shared/records';
import type { OutgoingMessage } from '../../services/messages';
import { useAppState } from '../../store';
import './ChatFooter.css';
import { Composer } from './Composer';
import { useHeight } from './useHeight';

/** What the screen around the composer may ask of it. */
export interface ChatFooterView {
  /** What is written answers this message. */
  setReplyInfo(message: Message): void;
}

export interface ChatFooterProps {
  ref?: Ref<ChatFooterView>;
  handleSubmit(message: OutgoingMessage, channelId: string): void;
}

/** Below the open conversation: where its next messages are made. */
export function ChatFooter({ shouldHide, ...props }: ChatFooterProps & { shouldHide?: boolean }) {
  const channel = useAppState(({ chat }) => chat.activeChannel);
  const { height, edge } = useHeight();
  if (shouldHide || !channel) return null;
  return (
    <footer className="chat-footer" style={{ height }}>
      {edge}
      <Composer key={channel.id} {...props} channel={channel} />
    </footer>
  );
}
