import dayjs from 'dayjs';

/** A date of any form as "YYYY-MM-DD"; empty where it is none. */
export function dayOf(date: unknown) {
  if (typeof date === 'string' && /^\d{4}-\d\d-\d\d$/.test(date)) return date;
  const day = date ? dayjs(date as dayjs.ConfigType) : undefined;
  return day?.isValid() ? day.format('YYYY-MM-DD') : '';
}
