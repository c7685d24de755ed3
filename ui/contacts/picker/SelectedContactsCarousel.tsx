import { useState } from 'react';
import { ArrowRightIcon, DeleteIcon } from '../../icons';
import { useDirectoryName } from '../../services/people';
import { useText } from '../../texts';
import { useOwnText } from '../texts';
import { type Choice, keyOf } from './choices';
import { ChoicePicture } from './OrganizationSelectList';

const VISIBLE = 6;
/** The distance between two pictures, in pixels. */
const STEP = 48;

/** The pictures of the chosen people, of which six are visible. The last chosen person is always scrolled into view. */
export function SelectedContactsCarousel({
  chosen,
  onRemove,
}: {
  chosen: readonly Choice[];
  onRemove(choice: Choice): void;
}) {
  const text = useText();
  const ownText = useOwnText();
  const nameOf = useDirectoryName();
  /** How many are hidden at the right. */
  const [after, setAfter] = useState(0);
  const last = Math.max(0, chosen.length - VISIBLE);
  const first = Math.max(0, last - after);

  const arrow = (name: 'previous' | 'next', to: number) => (
    <button
      type="button"
      tabIndex={-1}
      className={`icon-button icon-button-small carousel-${name}`}
      aria-label={ownText(name)}
      disabled={to < 0 || to > last}
      onClick={() => setAfter(last - to)}
    >
      <ArrowRightIcon width={16} height={16} color="--Ic04" />
    </button>
  );
  const drawFace = (choice: Choice, place: number) => {
    // Thousands may be chosen, so only the visible ones and those beside them are drawn.
    if (!('person' in choice) || place < first - VISIBLE || place >= first + 2 * VISIBLE) return null;
    const name = nameOf(choice.person);
    return (
      <li key={keyOf(choice)} title={name} style={{ left: place * STEP }}>
        <ChoicePicture person={choice.person} />
        <button
          type="button"
          tabIndex={-1}
          className="carousel-remove"
          aria-label={`${text('remove')} ${name}`}
          onClick={() => onRemove(choice)}
        >
          <DeleteIcon width={16} height={16} color="--Ic10" />
        </button>
      </li>
    );
  };
  return (
    <div className="chosen-carousel">
      {arrow('previous', first - 1)}
      <div className="carousel-view" style={{ width: VISIBLE * STEP }}>
        <ul style={{ transform: `translateX(${-first * STEP}px)` }}>{chosen.map(drawFace)}</ul>
      </div>
      {arrow('next', first + 1)}
    </div>
  );
}
