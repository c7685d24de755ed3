import type { AppLocale } from '../../shared/records';
import { useToday } from '../services/today';
import { dateInterval, formatDate } from '../services/utils/dates';

const DAY = { month: '2-digit', day: '2-digit' } as const;
const makeWriters = (locale: AppLocale) => ({
  yesterday: new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(-1, 'day'),
  thisYear: new Intl.DateTimeFormat(locale, DAY),
  earlier: new Intl.DateTimeFormat(locale, { year: 'numeric', ...DAY }),
});
/** Kept, because making them takes longer than drawing a row. */
const writers: Partial<Record<AppLocale, ReturnType<typeof makeWriters>>> = {};

/** The time for today, "yesterday", or the date. */
function listTime(time: number, locale: AppLocale) {
  const now = new Date();
  const date = new Date(time);
  const age = dateInterval(now, date);
  if (age === 'Today') return formatDate(date, 'HH:mm');
  writers[locale] ??= makeWriters(locale);
  const { yesterday, thisYear, earlier } = writers[locale];
  if (age === 'Yesterday') return yesterday;
  return (date.getFullYear() === now.getFullYear() ? thisYear : earlier).format(date);
}

/** The time of the last message. Empty for the service accounts' entry as long as they haven't written. */
export function ListTime({ time, locale }: { time: number; locale: AppLocale }) {
  useToday();
  return time > 0 && listTime(time, locale);
}
