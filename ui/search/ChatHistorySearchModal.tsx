/*
 * Lets the user browse stored messages by keyword in two panes. What is typed goes to useSearch,
 * whose found holds the conversations with hits; the left list picks one of them, and findHits
 * then loads that conversation's own messages for the right pane. The keyword in found, not the
 * text in the field, drives the highlighting and the keys of both lists, so they change together
 * with the results. Entering a conversation or locating a message closes the dialog if the
 * dispatched action gives a truthy answer.
 */
import { Button } from 'antd';
import { useRef, useState } from 'react';
import { Virtuoso } from 'react-virtuoso';
import type { Message } from '../../shared/records';
import type { DialogProps } from '../services/dialogs';
import { useLive } from '../services/live';
import { logger } from '../services/logger';
import { recalled } from '../services/messages';
import { useSenderName } from '../services/people';
import { useLoading } from '../services/useLoaded';
import { useAppDispatch } from '../store';
import { enterChannel, locateToMessage } from '../store/chat/goTo';
import { useLocale, useText } from '../texts';
import { BaseModal } from '../widgets/BaseModal';
import { CloseButton } from '../widgets/CloseButton';
import { ListFaces } from '../widgets/ListFaces';
import { SearchInput } from '../widgets/SearchInput';
import { SenderAvatar } from '../widgets/SenderAvatar';
import { keepFocus } from './keepFocus';
import { HitList, type Walk } from './results/HitList';
import { MessageText } from './results/HitRow';
import { rowsOf } from './results/hits';
import { findHits, mayHaveMore } from './results/SearchMessageResults';
import { useSearch } from './useSearch';
import './ChatHistorySearchModal.css';

interface HistoryMsgProps {
  message: Message;
  keyword: string;
  locate(message: Message): void;
}

/**
 * Draws one message of the right pane. The sender's name, the date and the text all come from
 * shown, while the button passes on the message as it was received.
 */
function HistoryMsg({ message, keyword, locate }: HistoryMsgProps) {
  const text = useText();
  const locale = useLocale();
  // Subscribes by id, so a message that is recalled while the dialog is open changes its text in
  // place, without a new search.
  const isRecalled = useLive(recalled, message.id);
  // Copies the message instead of changing it, because the same object is in the loaded list and
  // is handed to locate. Only display differs in the copy.
  const shown = isRecalled ? { ...message, display: text('messageRecalled') } : message;
  const { from, display, creationDate } = shown;
  const name = useSenderName(from);
  return (
    <article className="history-hit">
      <span className="row-picture hit-picture" aria-hidden>
        <SenderAvatar from={from} />
      </span>
      <header>
        <b title={display}>{name}</b>
        <time>{new Date(creationDate).toLocaleDateString(locale)}</time>
      </header>
      <p>
        <span>
          <MessageText item={shown} keyword={keyword} lead={60} />
        </span>
        <Button type="link" size="small" onClick={() => locate(message)}>
          {text('locateToChat')}
        </Button>
      </p>
    </article>
  );
}

/**
 * Everything but channel is passed on unchanged to the rows, which is why the props are derived
 * from those of HistoryMsg.
 */
interface HistoryMsgResultListProps extends Omit<HistoryMsgProps, 'message'> {
  channel: string;
}

/** A conversation's messages that contain the keyword. Those after the first page come as the user scrolls to them. */
function HistoryMsgResultList({ channel, ...others }: HistoryMsgResultListProps) {
  const text = useText();
  const { keyword } = others;
  // The first page depends on both the keyword and the channel, so a change of either one loads it
  // again.
  const { loaded = [], state, retry } = useLoading(() => findHits(keyword, channel), [keyword, channel]);
  // Stays undefined until a further page has arrived. From then on it hides loaded, even if
  // another keyword or channel were passed in; the key that the modal builds from both avoids this
  // by mounting a new list with empty state.
  const [more, setMore] = useState<readonly Message[]>();
  const messages = more ?? loaded;
  const loadMore = async () => {
    // The messages shown so far are passed to findHits, and its answer replaces the whole list, so
    // it has to contain them as well. If the call fails, setMore isn't reached: the list stays as
    // it is, and the error is logged by the caller in endReached.
    if (mayHaveMore(messages)) setMore(await findHits(keyword, channel, messages));
  };
  return (
    <ListFaces
      state={state}
      isEmpty={!messages.length}
      emptyText={text('noResultsYet')}
      emptyPicture="search"
      onRetry={retry}
      height={64}
    >
      <Virtuoso
        data={messages}
        endReached={() => void loadMore().catch(error => logger.error('searchMsgsInChannel', error))}
        defaultItemHeight={64}
        initialItemCount={Math.min(messages.length, 12)}
        computeItemKey={(_, { id }) => id}
        itemContent={(_, message) => <HistoryMsg message={message} {...others} />}
      />
    </ListFaces>
  );
}

/**
 * Searches all stored messages: the conversations with results are on the left, the messages of the chosen one on the
 * right.
 */
export function ChatHistorySearchModal({ input, close }: DialogProps<'searchHistory'>) {
  const text = useText();
  const dispatch = useAppDispatch();
  const walk = useRef<Walk>(null);
  const { typed, found, search } = useSearch(['channelMsgs'], input.keyword);
  // Keeps the user's choice across searches, even while the results don't contain it.
  const [chosen, choose] = useState(input.channel);
  const channels = found?.channelMsgs ?? [];
  // Falls back to the first result. With b chosen and a and c found, a is shown; if a later search
  // finds b again, b is shown again. It is undefined only when nothing was found.
  const channel = channels.find(({ id }) => id === chosen) ?? channels[0];
  const keyword = found?.keyword ?? '';

  return (
    <BaseModal
      isOpen
      contentLabel={text('searchChatHistory')}
      onEscape={() => close()}
      onKeyDown={event => walk.current?.onKeyDown(event)}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: what can be done is in its buttons */}
      <div className="history-search" onMouseDown={keepFocus}>
        <header>
          <h3>{text('searchChatHistory')}</h3>
          <CloseButton onClick={() => close()} />
        </header>
        <SearchInput
          defaultText={input.keyword}
          onChange={typed => {
            // The old rows stay until found changes, so without this Enter could still open the
            // row selected for the previous keyword. With no selection, Enter does nothing and the
            // down arrow begins at the first row.
            walk.current?.clearSelect();
            search(typed, !typed);
          }}
        />
        {found && (
          <ListFaces
            state={found.state}
            isEmpty={!channel}
            emptyText={text('noResultsYet')}
            emptyPicture="search"
            onRetry={() => search(typed, true)}
            height={56}
          >
            <main>
              <HitList
                key={keyword}
                rows={rowsOf('channelMsgs', channels)}
                keyword={keyword}
                isOneKind
                walk={walk}
                current={`channelMsgs_${channel?.id}`}
                onChoose={({ item }) => choose(item.id)}
              />
              <section>
                <header>
                  {text('relatedResults', { count: channel?.count ?? 0 })}
                  <Button
                    type="link"
                    size="small"
                    onClick={() => {
                      // A falsy answer from the dispatch leaves the dialog open, so the user can
                      // choose another conversation.
                      if (channel && dispatch(enterChannel(channel.id))) close();
                    }}
                  >
                    {text('enterChannel')}
                  </Button>
                </header>
                {channel && (
                  <HistoryMsgResultList
                    key={`${keyword} ${channel.id}`}
                    channel={channel.id}
                    keyword={keyword}
                    locate={message => {
                      if (dispatch(locateToMessage(message))) close();
                    }}
                  />
                )}
              </section>
            </main>
          </ListFaces>
        )}
      </div>
    </BaseModal>
  );
}
