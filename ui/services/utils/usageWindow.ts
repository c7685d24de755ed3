import type { LightApplicationRow } from '../../../shared/records';
import { storedLocale } from '../../texts';
import { formatDate } from './dates';

/** Whether an app is asked to be used with care just now, and the words that say so. All times are local. */
export function checkInProtectiveNetRange(app: LightApplicationRow, now = new Date()) {
  const { app_use_time_start: from, app_use_time_end: to } = app;
  const firstDay = app.app_use_day_start?.slice(0, 10);
  const lastDay = app.app_use_day_end?.slice(0, 10);
  const isOnePeriod = app.app_use_state_const === 1;
  if (app.app_use_state !== 1 || !firstDay || !lastDay || !(isOnePeriod || (from && to)))
    return { isInProtectiveNet: false };

  const today = formatDate(now, 'yyyy-MM-dd');
  const isOnDays = firstDay <= today && today <= lastDay;
  const isAfter = (day: string, time: string) => now >= new Date(`${day} ${time}`);
  const isBefore = (day: string, time: string) => now <= new Date(`${day} ${time}`);
  const isInside = () => {
    if (!from || !to) return isOnDays;
    if (isOnePeriod) return isAfter(firstDay, from) && isBefore(lastDay, to);
    const hasBegun = isAfter(today, from);
    const hasNotEnded = isBefore(today, to);
    if (new Date(`${today} ${from}`) < new Date(`${today} ${to}`)) return isOnDays && hasBegun && hasNotEnded;
    // Over midnight: the first night begins on the first day, the last one ends on the last.
    return isOnDays && ((hasBegun && (today < lastDay || firstDay === lastDay)) || (hasNotEnded && today > firstDay));
  };
  const tip = storedLocale() === 'en-US' ? app.app_use_tip_en : app.app_use_tip_hans;
  return { isInProtectiveNet: isInside(), appUseTip: tip ?? '' };
}
