import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { Message } from '../../../shared/records';
import { extractMessageSummary, hasFailed, isOnItsWay, loadNames, onPushes } from '../../services/messages';
import { getUid } from '../../services/session';
import { useText } from '../../texts';

/** So long more may come that is said in one go; of many lines at once only the last is read out. */
const BURST_MS = 500;
const MOST_LINES = 3;

/** What is read out next: all that was said within a moment. */
function useBursts() {
  const [burst, setBurst] = useState<{ number: number; lines: readonly string[] }>({ number: 0, lines: [] });
  const waiting = useRef<string[]>([]);
  const say = useCallback((line: string) => {
    if (waiting.current.push(line) > 1) return;
    setTimeout(() => {
      const lines = waiting.current.splice(0);
      setBurst(({ number }) => ({ number: number + 1, lines }));
    }, BURST_MS);
  }, []);
  return { burst, say };
}

/** For who hears the window: what others write in the open conversation, and once that a message of the user's has failed. */
export function NewsLog({ channel, msgList }: { channel: string; msgList: readonly Message[] }) {
  const text = useText();
  const { burst, say } = useBursts();
  const tell = useEffectEvent(async (message: Message) => {
    const name = await loadNames(message);
    const summary = extractMessageSummary(message, text);
    say(name && message.type !== 'text/system' ? `${name}: ${summary}` : summary);
  });
  useEffect(
    () =>
      onPushes(pushes => {
        for (const push of pushes)
          if (push.kind === 'message' && push.message.channel === channel && push.message.from.user !== getUid())
            void tell(push.message);
      }),
    [channel],
  );

  const waiting = useRef<ReadonlySet<string>>(new Set());
  useEffect(() => {
    for (const message of msgList)
      if (hasFailed(message) && waiting.current.has(message.id))
        say(`${text('sendFaild')}: ${extractMessageSummary(message, text)}`);
    waiting.current = new Set(msgList.filter(isOnItsWay).map(({ id }) => id));
  }, [msgList, text, say]);
  const { number, lines } = burst;
  const count = lines.length;
  return (
    <div className="for-readers" role="log">
      {/* Another one each time, also for the same words. */}
      <p key={number}>
        {(count > MOST_LINES ? [text('bottom_notice_num', { count }), lines[count - 1]] : lines).join('\n')}
      </p>
    </div>
  );
}
