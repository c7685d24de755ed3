import { Button, Input } from 'antd';
import { Toast } from '../../../services/toast';
import { useText } from '../../../texts';
import { useOwnText } from '../../texts';

/** The announcement is posted in the group with this heading, and has to fit into one message. */
const LONGEST = 5000 - '群公告\n'.length;

interface GroupNoticeEditorWraperProps {
  value: string;
  /** Whether the text differs from the present announcement. */
  isChanged: boolean;
  onChange(value: string): void;
  onLeave(): void;
  onFinish(): void;
}

export function GroupNoticeEditorWraper({
  value,
  isChanged,
  onChange,
  onLeave,
  onFinish,
}: GroupNoticeEditorWraperProps) {
  const text = useText();
  const write = (typed: string) => {
    if (typed.length > LONGEST) Toast.showTextWithKey('chat_word_limit');
    onChange(typed.slice(0, LONGEST));
  };
  return (
    <>
      {/* While there are unsaved changes, clicks outside the editor only ask whether to leave it. */}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the button below does the same */}
      {isChanged && <div className="notice-backdrop" onMouseDown={onLeave} />}
      <Input.TextArea
        className="notice-field"
        variant="borderless"
        autoFocus
        value={value}
        placeholder={useOwnText()('writeNotice')}
        onFocus={({ currentTarget }) => currentTarget.setSelectionRange(value.length, value.length)}
        onChange={event => write(event.target.value)}
      />
      <footer>
        <Button onClick={onLeave}>{text('cancel')}</Button>
        <Button type="primary" disabled={!isChanged} onClick={onFinish}>
          {text('finish')}
        </Button>
      </footer>
    </>
  );
}
