import { useEffect, useState } from 'react';
import type { AppLocale } from '../../shared/records';
import { dateInterval, formatDate } from '../services/utils/dates';

/** The time for today, "yesterday", or the date. */
function listTime(time: number, locale: AppLocale) {
  const now = new Date();
  const date = new Date(time);
  const age = dateInterval(now, date);
  if (age === 'Today') return formatDate(date, 'HH:mm');
  if (age === 'Yesterday') return new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(-1, 'day');
  const year = date.getFullYear() === now.getFullYear() ? undefined : 'numeric';
  return date.toLocaleDateString(locale, { year, month: '2-digit', day: '2-digit' });
}

/** Redraws the times when a new day begins. */
function useToday() {
  const [, setToday] = useState(() => new Date().toDateString());
  useEffect(() => {
    const now = new Date();
    const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1).getTime();
    const timer = setTimeout(() => setToday(new Date().toDateString()), midnight - now.getTime() + 500);
    return () => clearTimeout(timer);
  });
}

/** The time of the last message. Empty for the service accounts' entry as long as they haven't written. */
export function ListTime({ time, locale }: { time: number; locale: AppLocale }) {
  useToday();
  return time > 0 && listTime(time, locale);
}
