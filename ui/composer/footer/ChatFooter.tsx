import type { Ref } from 'react';
import type { Message } from '../../../shared/records';
import { useAppState } from '../../store';
import './ChatFooter.css';
import { Composer } from './Composer';
import { MultiSelectBar } from './MultiSelectBar';
import { useHeight } from './useHeight';

/** What other parts of the screen can do with the composer. */
export interface ChatFooterView {
  /** Makes the text a reply to this message. */
  setReplyInfo(message: Message): void;
  /** Gives the text field the keyboard, or does so when the last dialog is closed. */
  takeKeyboard(): void;
  /** Whether an element, such as the one with the keyboard, is part of the composer. */
  holds(element: Element | null): boolean;
  /** Whether the text is shown as a whole, so that there is nothing to scroll. */
  isWhole(): boolean;
}

/** The composer below the open conversation. With `shouldHide` one can't write there. */
export function ChatFooter({ ref, shouldHide }: { ref?: Ref<ChatFooterView>; shouldHide?: boolean }) {
  const channel = useAppState(({ chat }) => chat.activeChannel);
  const isSelecting = useAppState(({ chat }) => chat.isSelecting);
  const { height, edge } = useHeight();
  if (!channel || (shouldHide && !isSelecting)) return null;
  return (
    <footer className="chat-footer" style={{ height }}>
      {edge}
      {isSelecting ? <MultiSelectBar /> : <Composer key={channel.id} ref={ref} channel={channel} />}
    </footer>
  );
}
