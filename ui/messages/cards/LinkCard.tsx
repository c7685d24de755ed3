import { WindowManager } from '../../services/windowManager';
import { HighlightText } from '../../widgets/HighlightText';
import type { CardProps } from './card';
import { webAddress } from './textPieces';
import './cardFrame.css';
import './LinkCard.css';

/** A shared web page, which opens in a window of this program. */
export function LinkCard({ message, keyword }: CardProps<'extended/links'>) {
  const { title, subtitle } = message.content;
  const url = webAddress(message.content.url);
  return (
    <button
      type="button"
      className="card-frame link-card"
      disabled={!url}
      title={url}
      onClick={() => url && void WindowManager.open('linkView', { url })}
    >
      <strong dir="auto">
        <HighlightText text={title} keyword={keyword} onlyFirst={false} />
      </strong>
      <span dir="auto">
        <HighlightText text={subtitle || title} keyword={keyword} onlyFirst={false} />
      </span>
    </button>
  );
}
