import { useEffect, useState } from 'react';
import type { Message } from '../../../shared/records';
import { onPushes } from '../../services/messages';
import { Toast } from '../../services/toast';

/** The messages without those that are recalled while the dialog is open. If none is left, the dialog closes. */
export function useForwardable(given: readonly Message[], close: () => void) {
  const [messages, setMessages] = useState(given);
  useEffect(
    () =>
      onPushes(pushes => {
        const recalled = pushes.flatMap(push => (push.kind === 'recall' ? push.id : []));
        if (recalled.length) setMessages(messages => messages.filter(({ id }) => !recalled.includes(id)));
      }),
    [],
  );
  const isOver = !messages.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once
  useEffect(() => {
    if (!isOver) return;
    Toast.showTextWithKey('thisMessageRecalled');
    close();
  }, [isOver]);
  return messages;
}
