import { Button, Popover } from 'antd';
import { useState } from 'react';
import { Emoji, emojiNameMap } from '../../emoji';
import { EmojiIcon } from '../../icons';
import { useText } from '../../texts';
import './EmojiSelector.css';

/** The tool that opens the emojis, and they above it. */
export function EmojiSelector({ isDisabled, onSelect }: { isDisabled?: boolean; onSelect(name: string): void }) {
  const text = useText();
  const [isOpen, setOpen] = useState(false);
  const pick = (name: string) => {
    setOpen(false);
    onSelect(name);
  };
  const grid = (
    <div className="emoji-selector">
      {[...emojiNameMap].map(([name, key]) => (
        <button key={key} type="button" className="emoji-wrap" title={text(`emoji_${key}`)} onClick={() => pick(name)}>
          <Emoji code={`[${name}]`} />
        </button>
      ))}
    </div>
  );
  return (
    <Popover content={grid} trigger="click" placement="topLeft" open={isOpen} onOpenChange={setOpen}>
      <Button
        type="text"
        title={text('sendEmoji')}
        aria-label={text('sendEmoji')}
        disabled={isDisabled}
        icon={<EmojiIcon width={20} height={20} color={isDisabled ? '--Ic09' : '--Ic04'} />}
      />
    </Popover>
  );
}
