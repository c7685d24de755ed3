import { Button } from 'antd';
import { useEffect, useMemo } from 'react';
import { Virtuoso } from 'react-virtuoso';
import type { Message } from '../../../shared/records';
import { cards } from '../../messages/cards';
import { useLive, useLiveValue } from '../../services/live';
import { recalled } from '../../services/messages';
import { formatDate } from '../../services/utils/dates';
import { useText } from '../../texts';
import { ListFaces } from '../../widgets/ListFaces';
import { MessageHistory } from './messageHistory';

type Picture = Message<'media/image'>;
/** The heading of a month, or a line of pictures. */
type Row = string | readonly Picture[];

const AT_ONCE = 200;
const IN_LINE = 5;
const PhotoCard = cards['media/image'];

const OnePicture = ({ picture }: { picture: Picture }) =>
  !useLive(recalled, picture.id) && <PhotoCard message={picture} place="history" />;

/** The newest come first. */
function rowsOf(pictures: readonly Picture[]) {
  const rows: Row[] = [];
  let month = '';
  let line: Picture[] = [];
  for (const picture of pictures.toReversed()) {
    const itsMonth = formatDate(picture.creationDate, 'yyyy-MM');
    if (itsMonth !== month) rows.push((month = itsMonth));
    if (rows.at(-1) === month || line.length === IN_LINE) rows.push((line = []));
    line.push(picture);
  }
  return rows;
}

/** All pictures of a conversation by month, the newest first. */
export function PictureTab({ channel }: { channel: string }) {
  const text = useText();
  const history = useMemo(() => new MessageHistory(channel, 'media/image', '', AT_ONCE), [channel]);
  const { pages, state, isWhole } = useLiveValue(history.shown);
  const rows = useMemo(() => rowsOf(pages.flat() as Picture[]), [pages]);
  const more = () => void history.loadOlder();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a page may have nothing to show
  useEffect(() => {
    if (!pages.length && state === 'success') more();
  }, [pages]);
  return (
    <ListFaces
      state={state === 'success' && !isWhole ? 'start' : state}
      isEmpty={!rows.length}
      emptyText={text('noContentYet')}
      emptyPicture="pictures"
      onRetry={more}
      height={96}
    >
      <Virtuoso
        data={state === 'error' ? [...rows, []] : rows} // the last one offers another try
        itemContent={(_, row) => {
          if (typeof row === 'string') return <h3 className="history-month">{row}</h3>;
          if (row.length)
            return (
              <div className="history-pictures">
                {row.map(picture => (
                  <OnePicture key={picture.id} picture={picture} />
                ))}
              </div>
            );
          return (
            <Button type="link" className="history-more" onClick={more}>
              {text('loadFailedRetry')}
            </Button>
          );
        }}
        defaultItemHeight={96}
        increaseViewportBy={400}
        endReached={more}
      />
    </ListFaces>
  );
}
