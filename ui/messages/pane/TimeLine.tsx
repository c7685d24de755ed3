import { useDayAndClock } from '../../services/today';

/** The time of the messages below it. */
export const TimeLine = ({ time }: { time: number }) => (
  <li className="time-line" aria-hidden>
    {useDayAndClock(time)}
  </li>
);
