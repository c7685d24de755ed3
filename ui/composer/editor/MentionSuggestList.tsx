import { useLayoutEffect, useRef } from 'react';
import { Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import type { MemberDisplayItem } from '../../store';
import { Face } from '../../widgets/Face';
import './MentionSuggestList.css';

const ROW = 28;
const HIGHEST = 160;

interface MentionSuggestListProps {
  mentions: readonly MemberDisplayItem[];
  /** The place of the one that Enter takes. */
  selected: number;
  /** Where the "@" stands in the editor. */
  at: { left: number; top: number };
  onSelect(index: number): void;
  onPick(member: MemberDisplayItem): void;
}

/** Whom an "@" can mean, above the line that it stands in. */
export function MentionSuggestList({ mentions, selected, at, onSelect, onPick }: MentionSuggestListProps) {
  const list = useRef<VirtuosoHandle>(null);
  useLayoutEffect(() => list.current?.scrollIntoView({ index: selected }), [selected]);

  return (
    <div
      className="at_userlist"
      role="listbox"
      style={{ left: `min(${at.left}px, 100% - var(--width))`, bottom: `calc(100% - ${at.top}px)` }}
    >
      <Virtuoso
        ref={list}
        style={{ height: Math.min(mentions.length * ROW, HIGHEST) }}
        fixedItemHeight={ROW}
        initialItemCount={Math.min(mentions.length, Math.ceil(HIGHEST / ROW))}
        totalCount={mentions.length}
        itemContent={index => {
          const member = mentions[index] as MemberDisplayItem;
          return (
            // biome-ignore lint/a11y/useKeyWithClickEvents: the keys are the editor's, which keeps the keyboard
            // biome-ignore lint/a11y/useFocusableInteractive: the same
            <div
              role="option"
              aria-selected={index === selected}
              className={index === selected ? 'at_userlist_selected' : undefined}
              onMouseMove={() => index !== selected && onSelect(index)}
              onMouseDown={event => event.preventDefault()}
              onClick={() => onPick(member)}
            >
              <span className="face-holder">
                <Face id={member.id} name={member.display} />
              </span>
              <span className="name" title={member.display}>
                {member.display}
              </span>
            </div>
          );
        }}
      />
    </div>
  );
}
