import { Emoji, type HighlightOptions, highlightText, type TextPiece } from '../emoji';
import './HighlightText.css';

function Piece({ text, kind }: TextPiece) {
  if (kind === 'emoji') return <Emoji code={text} size="card" />;
  return kind ? <span className="text-highlighted">{text}</span> : text;
}

/** A name, title or message line of a result list, in which the searched words are marked. */
export const HighlightText = ({ text, ...options }: HighlightOptions & { text?: string }) => (
  <span className="highlight-text" dir="auto">
    {highlightText(text, options).map((piece, place) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a piece is nothing but its place and its text
      <Piece key={place} {...piece} />
    ))}
  </span>
);
