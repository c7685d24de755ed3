import { useEffect, useState } from 'react';
import { ShortcutKeyManager } from '../../services/shortcutKeys';
import { WindowManager } from '../../services/windowManager';

export type SendKey = 'Enter' | 'Ctrl+Enter';

/** What the user sends with, as the settings say at this moment. */
export function useSendKey() {
  const [key, setKey] = useState(() => ShortcutKeyManager.getSendMsgShortcutKey().value);
  useEffect(() => WindowManager.listenShortcut('SendKey', setKey), []);
  return key as SendKey;
}
