const FIELDS: [run: RegExp, value: (time: Date) => number][] = [
  [/M+/, time => time.getMonth() + 1],
  [/d+/, time => time.getDate()],
  [/H+/, time => time.getHours()],
  [/m+/, time => time.getMinutes()],
  [/s+/, time => time.getSeconds()],
  [/q+/, time => Math.floor(time.getMonth() / 3) + 1],
  [/S/, time => time.getMilliseconds()],
];

/** Local time after a pattern such as "yyyy-MM-dd HH:mm:ss"; of each letter only the first run is a field. */
export function formatDate(time: Date | number | string, pattern: string) {
  const date = new Date(time);
  const year = String(date.getFullYear()).padStart(4, '0');
  return FIELDS.reduce(
    (text, [run, value]) =>
      text.replace(run, letters => String(value(date)).padStart(Math.min(letters.length, 2), '0')),
    pattern.replace(/y{1,4}/, letters => year.slice(-letters.length)),
  );
}

const isInOneDay = (a: Date, b: Date) => a.toDateString() === b.toDateString();

export const dateAndClock = (time: Date | number | string, locale: string) =>
  `${new Date(time).toLocaleDateString(locale)} ${formatDate(time, 'HH:mm')}`;

/** The time of day, behind the date where that isn't today's. */
export const dayAndClock = (time: Date | number | string, locale: string) =>
  isInOneDay(new Date(time), new Date()) ? formatDate(time, 'HH:mm') : dateAndClock(time, locale);

const DAY_MS = 86_400_000;

/**
 * Whether something that was noted at `time`, perhaps before a restart, is older than that. What lies ahead is: the clock
 * was put back since, and nobody knows how long ago it was.
 */
export function isOlderThan(ageMs: number, time: number) {
  const age = Date.now() - time;
  return age < 0 || age > ageMs;
}

/** How a list writes the time of something that lies before `now`. */
export function dateInterval(now: Date, date: Date) {
  const age = now.getTime() - date.getTime();
  const dayAfter = new Date(date);
  dayAfter.setDate(date.getDate() + 1);
  if (isInOneDay(now, date)) return 'Today';
  if (isInOneDay(now, dayAfter)) return 'Yesterday';
  return age < 7 * DAY_MS ? 'Week' : 'Long';
}
