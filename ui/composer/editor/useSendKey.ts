import { useEffect, useState } from 'react';
import { ShortcutKeyManager } from '../../services/shortcutKeys';
import { WindowManager } from '../../services/windowManager';

export type SendKey = 'Enter' | 'Ctrl+Enter';

/** The key that sends, kept up to date with the settings. */
export function useSendKey() {
  const [key, setKey] = useState(() => ShortcutKeyManager.getSendMsgShortcutKey().value);
  useEffect(() => WindowManager.listenShortcut('SendKey', setKey), []);
  return key as SendKey;
}
