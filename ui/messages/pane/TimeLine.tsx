import { dayAndClock } from '../../services/utils/dates';
import { useLocale } from '../../texts';

/** The time of the messages below it. */
export const TimeLine = ({ time }: { time: number }) => (
  <li className="time-line" aria-hidden>
    {dayAndClock(time, useLocale())}
  </li>
);
