import { type RefObject, useState } from 'react';
import { EVERYBODY } from '../../services/utils/mentions';
import type { MemberDisplayItem } from '../../store';
import { useText } from '../../texts';
import type { Editor, TypedMention } from './createEditor';

/** Those in whose names the text stands; names that begin with it come first. */
function matching(members: readonly MemberDisplayItem[], text: string) {
  const found = members.filter(({ display }) => display.includes(text));
  const begins = ({ display }: MemberDisplayItem) => display.startsWith(text);
  return [...found.filter(begins), ...found.filter(member => !begins(member))];
}

/** Offers the people that "@" and what follows it can mean, and gives the keys to the list while it is shown. */
export function useSuggestions(members: readonly MemberDisplayItem[] = [], editor: RefObject<Editor | null>) {
  const text = useText();
  const [{ typed, index }, setState] = useState<{ typed?: TypedMention; index: number }>({ index: 0 });
  const nameEverybody = (member: MemberDisplayItem) =>
    member.id === EVERYBODY ? { ...member, display: text('allMembers') } : member;
  const found = typed ? matching(members.map(nameEverybody), typed.text) : [];
  const pick = ({ id, display }: MemberDisplayItem) => editor.current?.insertMention({ id, name: display });

  return {
    onMentionTyped: (typed?: TypedMention) => setState(state => (typed || state.typed ? { typed, index: 0 } : state)),
    onKey(event: KeyboardEvent) {
      const chosen = found[index];
      if (!chosen || event.shiftKey || event.ctrlKey || event.metaKey || event.altKey) return false;
      if (event.key === 'Enter') pick(chosen);
      else if (event.key === 'ArrowUp') setState({ typed, index: Math.max(index - 1, 0) });
      else if (event.key === 'ArrowDown') setState({ typed, index: Math.min(index + 1, found.length - 1) });
      else if (event.key === 'Escape') setState({ index: 0 });
      else return false;
      event.stopPropagation(); // Escape closes the list alone, not the dialog around it
      return true;
    },
    list: typed &&
      found.length > 0 && {
        mentions: found,
        selected: index,
        at: typed,
        onSelect: (index: number) => setState({ typed, index }),
        onPick: pick,
      },
  };
}
