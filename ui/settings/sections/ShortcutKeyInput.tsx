import { Input } from 'antd';
import { type KeyboardEvent, useEffect, useState } from 'react';
import { DeleteIcon } from '../../icons';
import { ShortcutKeyManager, shortcutOf } from '../../services/shortcutKeys';
import { type ShortcutKeySetting, WindowManager } from '../../services/windowManager';
import { useText } from '../../texts';

interface ShortcutKeyInputProps {
  label: string;
  value: string;
  status?: 'error';
  onChange: (setting: ShortcutKeySetting) => void;
}

/** A field that records a shortcut. The keys count once they are released. */
export function ShortcutKeyInput({ label, value, onChange, ...marks }: ShortcutKeyInputProps) {
  const text = useText();
  const [isFocused, setFocused] = useState(false);
  const [pressed, setPressed] = useState<ShortcutKeySetting>();
  useEffect(() => {
    if (!isFocused) return;
    WindowManager.holdShortcuts(true);
    return () => WindowManager.holdShortcuts(false);
  }, [isFocused]);

  function press(event: KeyboardEvent) {
    const keys = shortcutOf(event.nativeEvent);
    if (!keys.modifierKeys.length || event.key === 'Tab') return;
    event.preventDefault();
    event.stopPropagation(); // otherwise the keys would also act on the page
    setPressed(keys);
  }
  function release() {
    setPressed(undefined);
    if (pressed?.primaryKey && pressed.value !== value) onChange(pressed);
  }

  return (
    <Input
      {...marks}
      data-records-keys
      className="settings-keys"
      aria-label={label}
      readOnly
      placeholder={text(isFocused ? 'pressShortcut' : 'clickToSetShortcut')}
      value={ShortcutKeyManager.getDisplayShortcutValue(pressed?.value ?? value)}
      onFocus={() => setFocused(true)}
      onBlur={() => {
        setFocused(false);
        release();
      }}
      onKeyDown={press}
      onKeyUp={release}
      suffix={
        value ? (
          <button
            type="button"
            aria-label={text('delete')}
            onClick={() => onChange({ value: '', modifierKeys: [], primaryKey: '' })}
          >
            <DeleteIcon width={12} height={12} color="--Ic10" />
          </button>
        ) : (
          <span />
        )
      }
    />
  );
}
