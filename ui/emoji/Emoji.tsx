import { useText } from '../texts';
import { emojiImages, emojiNameMap } from './codes';
import './Emoji.css';

/**
 * An emoji's picture: `card` is the size within texts, `sm` that of the conversation list; without a size it is large.
 * Copying a text copies the emoji's code.
 */
export function Emoji({ code, size }: { code: string; size?: 'card' | 'sm' }) {
  const text = useText();
  const key = emojiNameMap.get(code.slice(1, -1));
  if (!key) return code;
  return (
    <img
      className={`emoji ${size ? `emoji-${size} ` : ''}emoji-${key}`}
      src={emojiImages[key]}
      alt={code}
      aria-label={`[${text(`emoji_${key}`)}]`}
    />
  );
}
