import { Button, Spin } from 'antd';
import { memo, useEffect, useMemo, useRef } from 'react';
import { desktop } from '../../../desktop/page';
import type { Message } from '../../../shared/records';
import { useLiveValue } from '../../services/live';
import { useText } from '../../texts';
import type { EmptyPictureName } from '../../widgets/EmptyPicture';
import { ListFaces } from '../../widgets/ListFaces';
import { MessageEntry } from '../MessageEntry';
import { MessageHistory } from './messageHistory';

interface MessageTabProps {
  /** Shown if there are no messages. */
  picture: EmptyPictureName;
  channel: string;
  /** Only messages of this type; all if missing. */
  type?: string;
  keyword: string;
}

/** Older messages are loaded when the reader is this close to the top, in pixels. */
const AHEAD = 2000;

const locate = (msg: Message) => desktop.tell('locateMessage', { msg });

interface PageProps {
  messages: readonly Message[];
  keyword: string;
  isCompact: boolean;
}
/** A `memo`, so that a page isn't drawn again when others are added. */
const Page = memo(({ messages, ...look }: PageProps) => (
  <ul className="history-entries">
    {messages.map(message => (
      <MessageEntry key={message.id} message={message} place="history" locate={locate} {...look} />
    ))}
  </ul>
));

/** A list of messages with the newest at the end, where it is scrolled to at first. */
export function MessageTab({ channel, type, keyword, picture }: MessageTabProps) {
  const text = useText();
  const history = useMemo(() => new MessageHistory(channel, type, keyword), [channel, type, keyword]);
  const { pages, state, isWhole } = useLiveValue(history.shown);
  const box = useRef<HTMLDivElement>(null);
  const look = () => {
    const { scrollHeight = 0, clientHeight = 0, scrollTop = 0 } = box.current ?? {};
    // The scroll position is counted from the end, where it is 0.
    if (clientHeight && scrollHeight - clientHeight + scrollTop < AHEAD) void history.loadOlder();
  };
  // The observer calls this at once, and when a hidden tab is shown. After each page it is checked again whether more
  // is needed.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page looks again
  useEffect(() => {
    const sizes = new ResizeObserver(look);
    if (box.current) sizes.observe(box.current);
    return () => sizes.disconnect();
  }, [history, pages, isWhole]);
  return (
    <div
      ref={box}
      className="history-box"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll it
      tabIndex={0}
      onScroll={look}
    >
      <ListFaces
        state={state === 'success' && !isWhole ? 'start' : state}
        isEmpty={!pages.length}
        emptyText={text('noContentYet')}
        emptyPicture={picture}
        onRetry={() => void history.loadOlder()}
      >
        <div>
          {state === 'error' ? (
            <Button type="link" className="history-more" onClick={() => void history.loadOlder()}>
              {text('loadFailedRetry')}
            </Button>
          ) : (
            !isWhole && <Spin className="history-more" />
          )}
          {pages.map(messages => (
            <Page key={messages[0]?.id} messages={messages} keyword={keyword} isCompact={Boolean(type)} />
          ))}
        </div>
      </ListFaces>
    </div>
  );
}
