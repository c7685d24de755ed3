import type { MergedMessage } from '../../../shared/records';
import { useBot } from '../../services/people';
import { WindowManager } from '../../services/windowManager';
import { type TextLookup, useText } from '../../texts';
import { HighlightText } from '../../widgets/HighlightText';
import type { CardProps } from './card';
import { useOwnText } from './texts';
import './cardFrame.css';
import './MergeForwardCard.css';

/** How many of its messages the card shows. */
const SHOWN = 3;

function describe(
  { type, display, text: words, content }: MergedMessage,
  text: TextLookup,
  ownText: ReturnType<typeof useOwnText>,
) {
  switch (type) {
    case 'res_image':
    case 'media/image':
      return `[${text('image')}]`;
    case 'txt_rich':
    case 'text/plain':
    case 'text/markdown':
      return display || words || content?.text || '';
    case 'res_link':
    case 'extended/links':
      return `[${text('link')}]`;
    case 'res_file':
    case 'file/regular-file':
      return `[${text('file')}]`;
    case 'txt_comment':
    case 'comment/text-plain':
      return `[${text('comment')}]`;
    case 'media/video':
      return `[${text('video')}]`;
    case 'media/voice':
      return `[${text('channel_list_voice_msg')}]`;
    case 'text/system':
      return `[${ownText('systemMessage')}]`;
    default:
      return `[${ownText('unknownType')}]`;
  }
}

function OverviewLine({ message }: { message: MergedMessage }) {
  const text = useText();
  const ownText = useOwnText();
  const { sendUserId, sendUserName } = message;
  const bot = useBot(sendUserId?.startsWith('BOT') ? sendUserId : '');
  return (
    <span dir="auto">
      <HighlightText text={`${bot?.name ?? sendUserName}：${describe(message, text, ownText)}`} renderEmoji />
    </span>
  );
}

/** Several messages that were forwarded as one. */
export function MergeForwardCard({ message }: CardProps<'extended/complex-message'>) {
  const text = useText();
  const messages = [...(message.content.messageList ?? [])].sort((a, b) => a.sendTime - b.sendTime);
  return (
    <button
      type="button"
      className="card-frame merge-forward-card"
      onClick={() => void WindowManager.open('complexMessageWindow', message)}
    >
      <strong>{text('chat_history')}</strong>
      {messages.slice(0, SHOWN).map((one, place) => (
        <OverviewLine key={one.tmpId ?? place} message={one} />
      ))}
      <small>{text('chat_history')}</small>
    </button>
  );
}
