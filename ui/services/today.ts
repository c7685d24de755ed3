import { useLocale } from '../texts';
import { LiveValue, useLiveValue } from './live';
import { dayAndClock } from './utils/dates';

const LOOK_MS = 30_000;

/** Looked at again and again, because a timer for midnight is late after a sleep, or when the clock is set. */
const today = new LiveValue(new Date().toDateString());
const look = () => today.set(new Date().toDateString());
setInterval(look, LOOK_MS);
addEventListener('focus', look);

/** Draws again when another day has begun, as the times of yesterday's messages are written differently then. */
export const useToday = () => useLiveValue(today);

/** The time of day, behind the date where that isn't today's. */
export function useDayAndClock(time: Date | number | string) {
  useToday();
  return dayAndClock(time, useLocale());
}
