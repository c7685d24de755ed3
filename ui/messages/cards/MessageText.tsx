import { memo } from 'react';
import { EVERYBODY, type MentionMap } from '../../../shared/records';
import { Emoji } from '../../emoji';
import { useSender } from '../../services/people';
import { mentionedId } from '../../services/utils/mentions';
import { useText } from '../../texts';
import { HighlightText } from '../../widgets/HighlightText';
import { type TextPiece, textPieces } from './textPieces';
import { WebLink } from './WebLink';
import './MessageText.css';

interface MessageTextProps {
  text: string;
  mentions?: MentionMap;
  /** Highlighted in the text. */
  keyword?: string;
}

const Words = ({ text, keyword }: Pick<MessageTextProps, 'text' | 'keyword'>) =>
  keyword ? <HighlightText text={text} keyword={keyword} onlyFirst={false} /> : text;

/** People who aren't in the directory are shown by their id. */
function Mention({ id, keyword }: { id: string; keyword?: string }) {
  const text = useText();
  const isForAll = id === mentionedId(EVERYBODY);
  const person = useSender(isForAll ? '' : id);
  return (
    <span className="message-mention">
      <Words text={`@${isForAll ? text('allMembers') : person?.name || id}`} keyword={keyword} />
    </span>
  );
}

function Piece({ piece, mentions, keyword }: { piece: TextPiece } & Omit<MessageTextProps, 'text'>) {
  switch (piece.kind) {
    case 'emoji':
      return <Emoji code={piece.text} size="card" />;
    case 'mention':
      return (
        <Mention
          id={piece.key === EVERYBODY ? mentionedId(EVERYBODY) : String(mentions?.[piece.key])}
          keyword={keyword}
        />
      );
    case 'link':
      return (
        <WebLink url={piece.url}>
          <Words text={piece.text} keyword={keyword} />
        </WebLink>
      );
    default:
      return <Words text={piece.text} keyword={keyword} />;
  }
}

const LONG = 20_000;

/** A text that consists of the searched word would hold up the window. */
const MOST_MARKS = 1000;
const isMarkable = (text: string, keyword: string) =>
  text.toLowerCase().split(keyword.toLowerCase(), MOST_MARKS + 2).length <= MOST_MARKS + 1;

/**
 * The text of a message. Each line is a block of its own, so that the browser can keep the reader's place when the
 * width changes.
 */
export const MessageText = memo(({ text, mentions = {}, keyword }: MessageTextProps) => {
  const marked = keyword && isMarkable(text, keyword) ? keyword : undefined;
  return (
    <div className={text.length > LONG ? 'message-text message-text-long' : 'message-text'}>
      {textPieces(text, Object.keys(mentions)).map((line, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line is nothing but its place and its text
        <div key={place} dir="auto">
          {line.map((piece, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: as above
            <Piece key={place} piece={piece} mentions={mentions} keyword={marked} />
          ))}
          {!line.length && <br />}
        </div>
      ))}
    </div>
  );
});
