import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { Message } from '../../../shared/records';
import { useLive } from '../../services/live';
import { extractMessageSummary, hasFailed, isOnItsWay, loadNames, onPushes, recalled } from '../../services/messages';
import { getUid } from '../../services/session';
import { useText } from '../../texts';

/** Messages that come within this time are read out together. If there are many, only the last one is. */
const BURST_MS = 500;
const MOST_LINES = 3;

interface Line {
  /** The message's. */
  id: string;
  words: string;
}

/** The lines to read out next: all that have come within a short time. */
function useBursts() {
  const [burst, setBurst] = useState<{ number: number; lines: readonly Line[] }>({ number: 0, lines: [] });
  const waiting = useRef<Line[]>([]);
  const say = useCallback((line: Line) => {
    if (waiting.current.push(line) > 1) return;
    setTimeout(() => {
      const lines = waiting.current.splice(0);
      setBurst(({ number }) => ({ number: number + 1, lines }));
    }, BURST_MS);
  }, []);
  return { burst, say };
}

/** Whoever hears the window could still read what was said a while ago, so it goes with its message. */
const SaidLine = ({ line: { id, words } }: { line: Line }) => !useLive(recalled, id) && <p>{words}</p>;

/**
 * For people who hear the window: reads out others' new messages in the open conversation, and says when a message of
 * the user has failed.
 */
export function NewsLog({ channel, msgList }: { channel: string; msgList: readonly Message[] }) {
  const text = useText();
  const { burst, say } = useBursts();
  const tell = useEffectEvent(async (message: Message) => {
    const name = await loadNames(message);
    const summary = extractMessageSummary(message, text);
    say({ id: message.id, words: name && message.type !== 'text/system' ? `${name}: ${summary}` : summary });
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
        say({ id: message.id, words: `${text('sendFailed')}: ${extractMessageSummary(message, text)}` });
    waiting.current = new Set(msgList.filter(isOnItsWay).map(({ id }) => id));
  }, [msgList, text, say]);
  const { number, lines } = burst;
  const isLong = lines.length > MOST_LINES;
  return (
    <div className="for-readers" role="log">
      {/* A new element each time, because the same text in the same element isn't read out again. */}
      <div key={number}>
        {isLong && <p>{text('newMessageCount', { count: lines.length })}</p>}
        {(isLong ? lines.slice(-1) : lines).map(line => (
          <SaidLine key={line.id} line={line} />
        ))}
      </div>
    </div>
  );
}
