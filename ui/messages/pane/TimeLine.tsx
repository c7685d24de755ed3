import { formatDate, isInOneDay } from '../../services/utils/dates';
import { useLocale } from '../../texts';

/** When the messages below it were written. */
export function TimeLine({ time }: { time: number }) {
  const locale = useLocale();
  const date = new Date(time);
  const clock = formatDate(date, 'HH:mm');
  return (
    <li className="time-line" aria-hidden>
      {isInOneDay(date, new Date()) ? clock : `${date.toLocaleDateString(locale)} ${clock}`}
    </li>
  );
}
