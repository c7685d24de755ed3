import { Button, Input } from 'antd';
import { useRef } from 'react';
import { Toast } from '../../../services/toast';
import { useText } from '../../../texts';
import { useOwnText } from '../../texts';

/** The announcement is posted in the group with this heading, and has to fit into one message. */
const LONGEST = 5000 - '群公告\n'.length;

interface GroupNoticeEditorProps {
  value: string;
  /** Whether the text differs from the present announcement. */
  isChanged: boolean;
  onChange(value: string): void;
  onLeave(): void;
  onFinish(): void;
}

export function GroupNoticeEditor({ value, isChanged, onChange, onLeave, onFinish }: GroupNoticeEditorProps) {
  const text = useText();
  const hasBegun = useRef(false);
  const write = (typed: string) => {
    if (typed.length > LONGEST) Toast.showTextWithKey('wordLimitReached');
    onChange(typed.slice(0, LONGEST));
  };
  /** Writing begins at the end. Who comes back from another window goes on where they were. */
  const begin = (field: HTMLTextAreaElement) => {
    if (!hasBegun.current) field.setSelectionRange(value.length, value.length);
    hasBegun.current = true;
  };
  return (
    <>
      {/* While there are unsaved changes, clicks outside the editor only ask whether to leave it. It keeps the focus. */}
      {/* biome-ignore lint/a11y: the button below does the same */}
      {isChanged && <div className="notice-backdrop" onMouseDown={event => event.preventDefault()} onClick={onLeave} />}
      <Input.TextArea
        className="notice-field"
        variant="borderless"
        autoFocus
        value={value}
        placeholder={useOwnText()('writeNotice')}
        onFocus={({ currentTarget }) => begin(currentTarget)}
        onChange={event => write(event.target.value)}
      />
      {/* Clicked buttons leave the focus in the text, so that whoever goes on writing after the question can do so. */}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: its buttons do what there is to do */}
      <footer onMouseDown={event => event.preventDefault()}>
        <Button onClick={onLeave}>{text('cancel')}</Button>
        <Button type="primary" disabled={!isChanged} onClick={onFinish}>
          {text('finish')}
        </Button>
      </footer>
    </>
  );
}
