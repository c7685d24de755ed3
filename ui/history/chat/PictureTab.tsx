import { useMemo } from 'react';
import { Virtuoso } from 'react-virtuoso';
import type { Message } from '../../../shared/records';
import { cards } from '../../messages/cards';
import { database } from '../../services/database';
import { useLoading } from '../../services/useLoaded';
import { useText } from '../../texts';
import { ListFaces } from '../../widgets/ListFaces';

type Picture = Message<'media/image'>;
/** The heading of a month, or a line of pictures. */
type Row = string | readonly Picture[];

const IN_LINE = 5;
const PhotoCard = cards['media/image'];

const rowsOf = (month: string, pictures: readonly Picture[]): Row[] => [
  month,
  ...Array.from({ length: Math.ceil(pictures.length / IN_LINE) }, (_, line) =>
    pictures.slice(line * IN_LINE, (line + 1) * IN_LINE),
  ),
];

const drawRow = (_: number, row: Row) =>
  typeof row === 'string' ? (
    <h3 className="history-month">{row}</h3>
  ) : (
    <div className="history-pictures">
      {row.map(picture => (
        <PhotoCard key={picture.id} message={picture} place="history" />
      ))}
    </div>
  );

/** All pictures of a conversation by month, the newest first. */
export function PictureTab({ channel }: { channel: string }) {
  const text = useText();
  const { loaded, state, retry } = useLoading(
    () => database.query('findMessagesByMonth', { cid: channel, type: 'media/image' }),
    [channel],
  );
  const rows = useMemo(
    () => loaded?.toReversed().flatMap(({ month, messages }) => rowsOf(month, messages as Picture[])) ?? [],
    [loaded],
  );
  return (
    <ListFaces
      state={state}
      isEmpty={!rows.length}
      emptyText={text('no_content_yet')}
      emptyPicture="pictures"
      onRetry={retry}
      height={96}
    >
      <Virtuoso data={rows} itemContent={drawRow} defaultItemHeight={96} increaseViewportBy={400} />
    </ListFaces>
  );
}
