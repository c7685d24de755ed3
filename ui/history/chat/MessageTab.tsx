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
  /** Stands where there are none. */
  picture: EmptyPictureName;
  channel: string;
  /** All messages without one. */
  type?: string;
  keyword: string;
}

/** So far ahead of the reader, in pixels, older messages are fetched. */
const AHEAD = 2000;

const locate = (msg: Message) => desktop.tell('locate-to-chat-from-chat-history', { msg });

interface PageProps {
  messages: readonly Message[];
  keyword: string;
  isCompact: boolean;
}
/** A page stays as it is while others come. */
const Page = memo(({ messages, ...look }: PageProps) => (
  <ul className="history-entries">
    {messages.map(message => (
      <MessageEntry key={message.id} message={message} place="history" locate={locate} {...look} />
    ))}
  </ul>
));

/** Messages, the newest at the end, where one begins to read. */
export function MessageTab({ channel, type, keyword, picture }: MessageTabProps) {
  const text = useText();
  const history = useMemo(() => new MessageHistory(channel, type, keyword), [channel, type, keyword]);
  const { pages, state, isWhole } = useLiveValue(history.shown);
  const box = useRef<HTMLDivElement>(null);
  const look = () => {
    const { scrollHeight = 0, clientHeight = 0, scrollTop = 0 } = box.current ?? {};
    // The box counts from its end: there it is 0.
    if (clientHeight && scrollHeight - clientHeight + scrollTop < AHEAD) void history.loadOlder();
  };
  // It is called at once, and when a hidden tab is shown. What was added may not be enough.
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
        emptyText={text('no_content_yet')}
        emptyPicture={picture}
        onRetry={() => void history.loadOlder()}
      >
        <div>
          {state === 'error' ? (
            <Button type="link" className="history-more" onClick={() => void history.loadOlder()}>
              {text('loadingFailedTip')}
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
