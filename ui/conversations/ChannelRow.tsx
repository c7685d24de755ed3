/*
 * Draws one row of the conversation list and answers its clicks. A press already starts loading
 * the messages, the click opens the conversation, and the context menu pins, mutes or hides it.
 * The conversation comes in as a prop; from the store the row reads only small answers, such as
 * whether it is open, so that changes elsewhere needn't redraw it. One entry, of type
 * 'ServiceNumberList', stands for all service accounts and is treated apart in the menu, the last
 * line and the unread mark.
 */
import { memo } from 'react';
import type { ChannelListItem, Message } from '../../shared/records';
import { Emoji, highlightText } from '../emoji';
import { openMenu } from '../services/menu';
import { useMessageSummary } from '../services/messages';
import { useSenderName } from '../services/people';
import { getUid } from '../services/session';
import { UsageStatistics } from '../services/usageStatistics';
import { plainText } from '../services/utils/pieces';
import { useAppDispatch, useAppState } from '../store';
import { hideChannel, muteChannel, stickChannel } from '../store/chat/channelActions';
import { timeOf } from '../store/chat/channels';
import { readAhead } from '../store/chat/loadMessages';
import { openChannel } from '../store/chat/openChannel';
import { countUnread, isServiceChannel } from '../store/chat/unread';
import { useLocale, useText } from '../texts';
import { ChannelAvatar } from '../widgets/ChannelAvatar';
import { CountBadge } from '../widgets/CountBadge';
import { useChannelTitle } from '../widgets/channelTitle';
import { ListTime } from './ListTime';
import { useOwnText } from './texts';

function useMenu(channel: ChannelListItem) {
  const text = useText();
  const dispatch = useAppDispatch();
  const { type, stick, dnd } = channel;
  // Built when the menu opens. Each text that depends on a state offers its opposite: a pinned row
  // shows 'removeStick' and sends `!stick`, which is false. The entry of the service accounts
  // can't be muted or hidden here.
  return () => [
    { text: text(stick ? 'removeStick' : 'stick'), run: () => void dispatch(stickChannel(channel, !stick)) },
    ...(type === 'ServiceNumberList'
      ? []
      : [
          {
            text: text(dnd ? 'newMessageAlert' : 'muteNotifications'),
            run: () => void dispatch(muteChannel(channel, !dnd)),
          },
          { text: text('hideChat'), run: () => void dispatch(hideChannel(channel)) },
        ]),
  ];
}

/** The name of a group's last message's sender, except for the user's own messages. */
function Sender({ msg }: { msg?: Message }) {
  // Without a message this is true, but `msg?.from` is undefined then, so the hook below still
  // gets nobody to name.
  const isNamed = msg?.type !== 'text/system' && !msg?.isRecalled && msg?.from.user !== getUid();
  const name = useSenderName(isNamed ? msg?.from : undefined);
  return (
    name && (
      <>
        <bdi>{name}</bdi>：
      </>
    )
  );
}

/** The second line of a row: marks, and the last message, or an unread mention, with its sender. */
function LastLine({ channel }: { channel: ChannelListItem }) {
  const text = useText();
  const { type, draftMsg, atMsg } = channel;
  // An unread mention stays in view even if newer messages have followed it.
  const msg = atMsg ?? channel.msg;
  // Hooks have to run in the same order each time, so this one comes before the early return for
  // the service accounts.
  const summary = useMessageSummary(msg);
  if (type === 'ServiceNumberList') return text('serviceChannelsWelcome');
  // A draft takes the place of the message's summary; the bracketed word is for its images.
  const line = draftMsg ? plainText(draftMsg.pieces, `[${text('image')}]`) : summary;
  return (
    <>
      {/* Marks have their own writing direction, so that the message's words decide the direction of the line. */}
      {atMsg && <em dir="auto">{text('gotMention')}</em>}
      {draftMsg && !atMsg && (
        <em className="is-draft" dir="auto">
          {text('draft')}
        </em>
      )}
      {type === 'GROUP' && !draftMsg && <Sender msg={msg} />}
      {highlightText(line, { renderEmoji: true }).map((piece, index) =>
        // biome-ignore lint/suspicious/noArrayIndexKey: pieces of one text
        piece.kind === 'emoji' ? <Emoji key={index} code={piece.text} size="sm" /> : piece.text,
      )}
    </>
  );
}

const MutedMark = ({ label }: { label: string }) => (
  <svg viewBox="0 0 16 16" role="img" aria-label={label}>
    <path d="M8 2.2a3.9 3.9 0 0 0-3.9 3.9v2.8L2.8 11h10.4l-1.3-2.1V6.1A3.9 3.9 0 0 0 8 2.2zM6.6 13.2a1.6 1.6 0 0 0 2.8 0M2.5 2l11 12" />
  </svg>
);

/** The number of unread messages. For all service accounts together it is only a dot. */
function UnreadMark({ channel }: { channel: ChannelListItem }) {
  const text = useText();
  // Other rows get false without any counting. As the answer is a boolean, it changes when the
  // first unread message comes or the last one goes, not at every number between.
  const hasServiceNews = useAppState(
    state => channel.type === 'ServiceNumberList' && countUnread(state.chat.channelList.filter(isServiceChannel)) > 0,
  );
  return hasServiceNews ? (
    <i className="channel-row-dot" role="img" aria-label={text('unread')} />
  ) : (
    <CountBadge count={channel.unreadCount} />
  );
}

/** A conversation in the list. It is only drawn again when it changes, and when it is opened or left. */
export const ChannelRow = memo(({ channel }: { channel: ChannelListItem }) => {
  const locale = useLocale();
  const dispatch = useAppDispatch();
  const makeMenu = useMenu(channel);
  const title = useChannelTitle(channel);
  const ownText = useOwnText();
  // A boolean, so opening a conversation redraws the rows whose answer changes and not the whole
  // list. The entry of the service accounts is open while any one of them is.
  const isOpen = useAppState(
    ({ chat: { activeChannel: open } }) =>
      open?.id === channel.id || Boolean(channel.type === 'ServiceNumberList' && open && isServiceChannel(open)),
  );
  const { stick, dnd, unreadCount } = channel;
  // A muted row doesn't get the unread style, though its count is still drawn: pinned and muted
  // with 3 unread messages gives 'stick-channel' alone.
  const marks = [stick && 'stick-channel', unreadCount > 0 && !dnd && 'channel-row-unread'].filter(Boolean).join(' ');
  const open = () =>
    dispatch((dispatch, getState) => {
      // Read at the click through `getState`, so the row needn't follow the open conversation's
      // id, and before `openChannel`, which may replace it.
      const before = getState().chat.activeChannel?.id ?? '';
      void dispatch(openChannel(channel));
      UsageStatistics.sendPv({
        functionID: 'openChannel',
        functionType: `native://communicate:activeChannelId:${before}  nextActiveChannelId:${channel.id}`,
      });
    });
  return (
    <button
      type="button"
      tabIndex={-1}
      id={`channel-${channel.id}`}
      className={`row-button channel-row ${marks}`}
      aria-current={isOpen}
      title={title}
      onPointerDown={() => isOpen || readAhead(channel)}
      onClick={open}
      onContextMenu={event => openMenu(event.nativeEvent, makeMenu())}
    >
      <span className="row-picture channel-row-face" aria-hidden>
        <ChannelAvatar channel={channel} />
      </span>
      <span className="channel-row-name" dir="auto">
        {title}
      </span>
      <span className="channel-row-time">
        <ListTime time={timeOf(channel)} locale={locale} />
      </span>
      <span className="channel-row-last">
        <span className="channel-row-line" dir="auto">
          {/* While the conversation is open, its draft is in the editor, and the one in the record is out of date. */}
          <LastLine channel={isOpen ? { ...channel, draftMsg: undefined } : channel} />
        </span>
        {dnd && <MutedMark label={ownText('muted')} />}
        <UnreadMark channel={channel} />
      </span>
      {stick && <span className="for-readers">{ownText('pinned')}</span>}
    </button>
  );
});
