import { useEffect } from 'react';
import { drawable } from '../../../desktop/page';
import type { Message } from '../../../shared/records';
import { LiveValue, useLiveValue } from '../../services/live';
import { logger } from '../../services/logger';
import { findMedia } from '../../services/transfers';
import { fileAddress } from '../../services/utils/files';
import { useText } from '../../texts';
import type { CardProps } from './card';
import './VoiceCard.css';

/** The id of the message whose recording is playing. Only one plays at a time. */
const playing = new LiveValue<string | undefined>(undefined);
const player = new Audio();

function stop() {
  player.pause();
  playing.set(undefined);
}
player.onended = stop;

async function play({ id, channel, content }: Message<'media/voice'>) {
  if (playing.get() === id) return;
  stop();
  playing.set(id);
  const path = await findMedia(channel, content.media);
  if (playing.get() !== id) return;
  if (!path) return stop();
  player.src = drawable(fileAddress(path));
  await player.play().catch(error => {
    logger.error('a recording can’t be played:', error);
    if (playing.get() === id) stop();
  });
}

/** 80 pixels for a second, 188 for ten, 238 for a minute and more. */
function widthOf(seconds: number) {
  if (seconds <= 10) return 80 + 12 * Math.max(seconds - 1, 0);
  return seconds < 60 ? 178 + seconds : 238;
}

export function VoiceCard({ message }: CardProps<'media/voice'>) {
  const text = useText();
  const { id, content } = message;
  const isPlaying = useLiveValue(playing) === id;
  const seconds = Math.round(content.duration || 0);
  const length = seconds > 0 ? `${seconds}″` : '';
  useEffect(() => () => void (playing.get() === id && stop()), [id]);
  return (
    <button
      type="button"
      aria-label={`${text('voiceMessage')} ${length}`}
      className={`voice-card ${isPlaying ? 'voice-card-playing' : ''}`}
      style={{ width: widthOf(seconds) }}
      onClick={() => void play(message)}
    >
      <svg viewBox="0 0 20 20" width="20" height="20" aria-hidden="true">
        <path d="M6 8.5a2.2 2.2 0 0 1 0 3" />
        <path d="M9 6a5.6 5.6 0 0 1 0 8" />
        <path d="M12 3.5a9 9 0 0 1 0 13" />
      </svg>
      {length}
    </button>
  );
}
