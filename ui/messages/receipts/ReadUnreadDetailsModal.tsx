/*
 * Shows two columns of people beside the place that was clicked, those who haven't read a message
 * and those who have. The longer list decides the height of both, and from that height and the
 * click the position follows. The lists are virtual, so long ones stay cheap to draw.
 */
import { useEffect } from 'react';
import { Virtuoso } from 'react-virtuoso';
import type { DialogProps } from '../../services/dialogs';
import { useSender } from '../../services/people';
import { UsageStatistics } from '../../services/usageStatistics';
import { useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';
import { PopModal } from '../../widgets/PopModal';
import './ReadUnreadDetailsModal.css';

/**
 * The height of a row in pixels, also reckoned for the title. Virtuoso takes it as given instead
 * of measuring, so the style sheet must keep to it.
 */
const ROW = 40;
/** The smallest and the largest height of a column, in pixels. */
const [LEAST, MOST] = [200, 360];

/**
 * 3 people need 120 and get 200, 7 get 280, and 20 would need 800 but get 360 and scroll.
 */
const heightOf = (ids: readonly string[]) => Math.min(Math.max(ROW * ids.length, LEAST), MOST);

/**
 * Places the dialog beside the click, with its middle at the same height. Near the window's edge it moves by half its
 * height.
 */
function placeBeside({ x, y }: { x: number; y: number }, height: number) {
  const { clientWidth, clientHeight } = document.body;
  const half = height / 2;
  let middle = y;
  // With a height of 320 and a click at 100, the middle moves from 100 to 260, so the top edge is
  // level with the click.
  if (y - half <= 0) middle = y + half;
  // Checked last, so in a window too low for both this one wins, and the bottom edge is level with
  // the click.
  if (y + half >= clientHeight) middle = y - half;
  // The right edge ends 20 pixels to the left of the click.
  return { right: clientWidth - x + 20, top: middle - half, height };
}

function Member({ id }: { id: string }) {
  // The person can be missing, and then the row stands without a name.
  const person = useSender(id);
  return (
    <div className="reader">
      <span className="row-picture reader-face">
        <Avatar userId={id} username={person?.name ?? ''} onClick={null} />
      </span>
      <span title={person?.name ?? ''}>{person?.name}</span>
    </div>
  );
}

const Column = ({ title, ids }: { title: string; ids: readonly string[] }) => (
  <section aria-label={title}>
    <h3 className="rows-title">
      {ids.length} {title}
    </h3>
    <Virtuoso
      data={ids}
      fixedItemHeight={ROW}
      computeItemKey={(_, id) => id}
      itemContent={(_, id) => <Member id={id} />}
    />
  </section>
);

/** Lists who has read a message of the user, and who hasn't. */
export function ReadUnreadDetailsModal({ input, close }: DialogProps<'readReceipts'>) {
  const text = useText();
  const { read, unread } = input;
  useEffect(() => UsageStatistics.sendPv({ functionID: 'contactModal', functionType: 'native://contact' }), []);
  const height = ROW + Math.max(heightOf(read), heightOf(unread));
  return (
    <PopModal isOpen modalClose={() => close()}>
      <div
        className="readers"
        role="dialog"
        aria-label={text('read')}
        tabIndex={-1}
        ref={box => box?.focus({ preventScroll: true })}
        style={placeBeside(input, height)}
      >
        <Column title={text('unread')} ids={unread} />
        <Column title={text('read')} ids={read} />
      </div>
    </PopModal>
  );
}
