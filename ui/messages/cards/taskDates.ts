import dayjs from 'dayjs';

/** A date in any form as "YYYY-MM-DD"; empty if it isn't a date. */
export function dayOf(date: unknown) {
  if (typeof date === 'string' && /^\d{4}-\d\d-\d\d$/.test(date)) return date;
  const day = date ? dayjs(date as dayjs.ConfigType) : undefined;
  return day?.isValid() ? day.format('YYYY-MM-DD') : '';
}
