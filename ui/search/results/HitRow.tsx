/*
 * Draws one search result of any kind: a picture, the text with the keyword highlighted, and
 * buttons around it. HitRow is the frame; it asks pictureOf and textOf, which switch on the kind,
 * and these hand the item to a small component that knows its fields. A live check for recalled
 * messages comes first, so the text components receive a hit whose wording is already replaced.
 * MessageText is also used outside the rows, by the chat history dialog.
 */
import type { MouseEvent, ReactNode } from 'react';
import type { Message } from '../../../shared/records';
import { ChatMessageIcon, DropdownCollapseIcon, DropdownExpandIcon } from '../../icons';
import { useLive } from '../../services/live';
import { nameMentions, recalled, secrecyOf, useNames } from '../../services/messages';
import { useDirectoryName, useSenderName } from '../../services/people';
import { dateAndClock } from '../../services/utils/dates';
import { getFileCategory } from '../../services/utils/files';
import type { Findings } from '../../store/chat/search';
import { useLocale, useText } from '../../texts';
import { AppPicture } from '../../widgets/AppPicture';
import { Avatar } from '../../widgets/Avatar';
import { ChannelAvatar } from '../../widgets/ChannelAvatar';
import { useChannelTitle } from '../../widgets/channelTitle';
import { FilePicture } from '../../widgets/FilePicture';
import { HighlightText } from '../../widgets/HighlightText';
import { useOwnText } from '../texts';
import { excerptOf, type Hit, messageIn, saying } from './hits';

/**
 * Messages are excluded by type, so HitRow has to test for them before calling this. The default
 * branch takes the remaining kinds, which are all conversations.
 */
const pictureOf = ({ kind, item }: Exclude<Hit, { kind: 'message' }>) => {
  switch (kind) {
    case 'contacts':
      return <Avatar userId={item.id} username={item.name ?? ''} onClick={null} />;
    case 'allFileMsgs':
      return <FilePicture kind={getFileCategory(item.content.name, item.content.category)} />;
    case 'apps':
      return <AppPicture src={item.ico} />;
    default:
      return <ChannelAvatar channel={item} />;
  }
};

interface TextProps<Item> {
  item: Item;
  keyword: string;
}

/**
 * Leaves out the second line for any falsy value, so callers can pass an empty string. A null
 * title becomes undefined, which sets no attribute.
 */
const Lines = ({ name, line, title }: { name: ReactNode; line?: ReactNode; title?: string | null }) => (
  <span className="hit-text" title={title ?? undefined}>
    <span>{name}</span>
    {line && <small>{line}</small>}
  </span>
);

function ContactText({ item, keyword }: TextProps<Findings['contacts']>) {
  // Turns department ids into names. From a path of a, b, c, d, slice(1, 3) keeps b and c, shown
  // as "B - C"; a path with one entry gives an empty text. The code is added after a bar only for
  // people who have a namesake.
  const nameOf = useDirectoryName();
  // Empty names are dropped before joining, so a person with just one of the two gets no stray
  // bar.
  const names = [item.name, item.name_global].filter(Boolean).join(' | ');
  // Without the company, since everybody belongs to it.
  const departments = item.fullPathDep.slice(1, 3).map(nameOf);
  return (
    <Lines
      title={names}
      name={<HighlightText text={names} keyword={keyword} keywordSeparator=" " />}
      line={[departments.join(' - '), item.hasNamesake && item.code].filter(Boolean).join(' | ')}
    />
  );
}

interface ChannelTextProps extends TextProps<Findings['groupChats'] | Findings['utility']> {
  /** Whether the list only has conversations. */
  isOneKind?: boolean;
}

/**
 * The number of members follows the title where the item has one: for 12 members, （12） in a list
 * of conversations only and (12) after a space in a mixed list. Items without memberCount show the
 * title alone.
 */
function ChannelText({ item, keyword, isOneKind }: ChannelTextProps) {
  const title = useChannelTitle(item);
  return (
    <Lines
      title={title}
      name={
        <>
          <HighlightText text={title} keyword={keyword} keywordSeparator=" " />
          {'memberCount' in item && (isOneKind ? `（${item.memberCount}）` : ` (${item.memberCount})`)}
        </>
      }
    />
  );
}

/** The only message that was found, or their number. Where the messages are shown, too, it is always the number. */
function CountText({ item, keyword, isOneKind }: TextProps<Findings['channelMsgs']> & { isOneKind?: boolean }) {
  const text = useText();
  const title = useChannelTitle(item);
  // The excerpt needs both a message in the item and a mixed list. A missing display counts as
  // empty text.
  const line =
    item.msg && !isOneKind ? (
      <HighlightText text={excerptOf(item.msg.display ?? '', keyword)} keyword={keyword} />
    ) : (
      text('relatedMessages', { count: item.count })
    );
  return <Lines title={title} name={title} line={line} />;
}

/**
 * Shows the file's name above its sender and time. The keyword is highlighted in the name only.
 */
function FileText({ item: { content, from, creationDate }, keyword }: TextProps<Message>) {
  const text = useOwnText();
  const time = text('sentAt', { time: dateAndClock(creationDate, useLocale()) });
  // The cast relies on textOf sending only file hits here; for other messages content needn't have
  // a name.
  const name = content.name as string;
  return (
    <Lines
      title={name}
      name={<HighlightText text={name} keyword={keyword} />}
      line={`${useSenderName(from)}\u00a0\u00a0\u00a0${time}`}
    />
  );
}

/**
 * An app without a note gets a single line, because an empty or missing note is passed on as it is
 * and Lines drops it.
 */
const AppText = ({ item: { app_name, note }, keyword }: TextProps<Findings['apps']>) => (
  <Lines
    title={app_name}
    name={<HighlightText text={app_name ?? ''} keyword={keyword} />}
    line={note && <HighlightText text={note} keyword={keyword} />}
  />
);

/** A message in the results: marked if it is for some people only, with the keyword highlighted. */
export function MessageText({ item: { content, display }, keyword, lead }: TextProps<Message> & { lead?: number }) {
  // Names are filled in before the excerpt is cut, so the cut and the highlighting both work on
  // the text the reader sees. The mark for a whisper is put in front afterwards and can't be cut
  // off or highlighted.
  const text = useText();
  // Fills in names that weren't known yet when the message was stored.
  const line = useNames(nameOf => nameMentions({ text: display, mentions: content.mentions }, text, nameOf));
  return (
    <>
      {secrecyOf(content) === 'whisper' && `[${text('whisper')}]`}
      <HighlightText text={excerptOf(line, keyword, lead)} keyword={keyword} onlyFirst={false} />
    </>
  );
}

/**
 * Puts sender and message on one line with the date beside it. No lead is passed, so the excerpt
 * uses the default of excerptOf, unlike in the chat history dialog, which passes 60.
 */
function MessageLine(props: TextProps<Message>) {
  const locale = useLocale();
  const { from, display, creationDate } = props.item;
  return (
    <>
      <span className="hit-text" title={display}>
        <span>
          {useSenderName(from)}：<MessageText {...props} />
        </span>
      </span>
      <time>{new Date(creationDate).toLocaleDateString(locale)}</time>
    </>
  );
}

/**
 * A plain function that only creates elements. The hooks run inside the chosen components, so a
 * row may change its kind without upsetting their order.
 */
function textOf({ kind, item }: Hit, keyword: string, isOneKind?: boolean) {
  switch (kind) {
    case 'contacts':
      return <ContactText item={item} keyword={keyword} />;
    case 'channelMsgs':
      return <CountText item={item} keyword={keyword} isOneKind={isOneKind} />;
    case 'allFileMsgs':
      return <FileText item={item} keyword={keyword} />;
    case 'apps':
      return <AppText item={item} keyword={keyword} />;
    case 'message':
      return <MessageLine item={item} keyword={keyword} />;
    default:
      return <ChannelText item={item} keyword={keyword} isOneKind={isOneKind} />;
  }
}

interface HitRowProps {
  /** The id of the element for the row. */
  id: string;
  hit: Hit;
  keyword: string;
  isOneKind?: boolean;
  /**
   * Follows the arrow keys and the pointer, whereas isCurrent marks the row whose content is shown
   * beside the list. Both can be true at once, or for different rows.
   */
  isSelected: boolean;
  isCurrent: boolean;
  /** Whether the messages of this conversation are shown below it; undefined if they can't be. */
  isExpanded?: boolean;
  onChoose(): void;
  /** Called when a person's picture is clicked. */
  onFace?(event: MouseEvent): void;
  /** Opens the conversation itself. */
  onEnter?(): void;
}

/** A result in any list. The focus stays in the search field, whose keys select the rows. */
export function HitRow({ id, hit, keyword, isOneKind, isSelected, isCurrent, isExpanded, ...on }: HitRowProps) {
  const { onChoose, onFace, onEnter } = on;
  const text = useText();
  const ownText = useOwnText();
  // The hook runs for every hit, with an undefined id if there is no message in it. A recall that
  // arrives while the row is visible therefore redraws it.
  const isRecalled = useLive(recalled, messageIn(hit)?.id);
  // For an undefined isExpanded this picks the expand icon, but the arrow is then not drawn at
  // all.
  const Arrow = isExpanded ? DropdownCollapseIcon : DropdownExpandIcon;
  // The picture is a button only for a contact in a list that handles onFace; elsewhere it is
  // decoration hidden from screen readers, and messages have none. It stands beside the main
  // button, not inside it, so a click on the face doesn't also choose the row. The button for
  // entering the conversation appears on the selected row only.
  return (
    <div className={`hit hit-${hit.kind} ${isSelected ? 'hit-selected' : ''}`} aria-current={isCurrent}>
      {hit.kind === 'contacts' && onFace ? (
        <button
          type="button"
          tabIndex={-1}
          className="row-picture hit-picture hit-face"
          aria-label={ownText('visitCard', { name: hit.item.name })}
          onClick={onFace}
        >
          {pictureOf(hit)}
        </button>
      ) : (
        hit.kind !== 'message' && (
          <span className="row-picture hit-picture" aria-hidden>
            {pictureOf(hit)}
          </span>
        )
      )}
      <button type="button" id={id} tabIndex={-1} className="hit-choice" aria-expanded={isExpanded} onClick={onChoose}>
        {textOf(isRecalled ? saying(hit, text('messageRecalled')) : hit, keyword, isOneKind)}
        {isExpanded !== undefined && <Arrow width={12} height={12} color="--Ic07" />}
      </button>
      {isSelected && onEnter && (
        <button
          type="button"
          tabIndex={-1}
          className="hit-enter"
          aria-label={text('enterChannel')}
          title={text('enterChannel')}
          onClick={onEnter}
        >
          <ChatMessageIcon width={16} height={16} color="--Ic08" />
        </button>
      )}
    </div>
  );
}
