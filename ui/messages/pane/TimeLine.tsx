import { dayAndClock } from '../../services/utils/dates';
import { useLocale } from '../../texts';

/** When the messages below it were written. */
export const TimeLine = ({ time }: { time: number }) => (
  <li className="time-line" aria-hidden>
    {dayAndClock(time, useLocale())}
  </li>
);
