import type { Ref } from 'react';
import type { Message } from '../../../shared/records';
import { useAppState } from '../../store';
import './ChatFooter.css';
import { Composer } from './Composer';
import { MultiSelectBar } from './MultiSelectBar';
import { useHeight } from './useHeight';

/** What the screen around the composer may ask of it. */
export interface ChatFooterView {
  /** What is written answers this message. */
  setReplyInfo(message: Message): void;
  /** What is typed stands in the text from now on, or from when the last dialog is gone. */
  takeKeyboard(): void;
}

/** Below the open conversation: where its next messages are made. `shouldHide`: nobody writes here. */
export function ChatFooter({ ref, shouldHide }: { ref?: Ref<ChatFooterView>; shouldHide?: boolean }) {
  const channel = useAppState(({ chat }) => chat.activeChannel);
  const isSelecting = useAppState(({ chat }) => chat.enterMultipleSelectionMode);
  const { height, edge } = useHeight();
  if (!channel || (shouldHide && !isSelecting)) return null;
  return (
    <footer className="chat-footer" style={{ height }}>
      {edge}
      {isSelecting ? <MultiSelectBar /> : <Composer key={channel.id} ref={ref} channel={channel} />}
    </footer>
  );
}
