import { type RefObject, useState } from 'react';
import { lookUp, type Piece } from '../../../shared/records';
import { CreateDailyCommandIcon, CreateSuperviseCommandIcon, KnowledgeCommandIcon } from '../../icons';
import { ContactsService } from '../../services/people';
import { useLoaded } from '../../services/useLoaded';
import { plainText } from '../../services/utils/pieces';
import { useAppState } from '../../store';
import { type Editor, SuggestList, useChoice } from '../editor';
import { useOwnText } from '../texts';

const icons: Record<string, typeof CreateDailyCommandIcon> = {
  create_daily: CreateDailyCommandIcon,
  knowleadge: KnowledgeCommandIcon, // as servers spell it
  create_supervise: CreateSuperviseCommandIcon,
};
const pictureOf = (command?: string) => {
  const Icon = lookUp(icons, command);
  return Icon ? (
    <Icon width={16} height={16} color="--Th01" />
  ) : (
    <CreateDailyCommandIcon width={16} height={16} color="--Ic08" />
  );
};

function useAssistantId() {
  const code = useAppState(({ chat }) => chat.configInfo?.SuperAssistantCode);
  return useLoaded(() => (code ? ContactsService.loadByCode(code, false) : undefined), [code])?.id;
}

/** The text of a command to the assistant: what follows a mention of it at the beginning, if that is only text. */
function commandIn([first, ...rest]: readonly Piece[], assistant?: string) {
  if (!assistant || first?.type !== 'mention' || first.id !== assistant) return undefined;
  return rest.every(({ type }) => type === 'text') ? plainText(rest).replace(/\n/g, '').trimStart() : undefined;
}

/** Suggests the assistant's commands when a text begins with a mention of it. */
export function useAICommands(editor: RefObject<Editor | null>) {
  const commands = useAppState(({ chat }) => chat.configInfo?.CommandPanel?.all?.commands) ?? [];
  const assistant = useAssistantId();
  const [query, setQuery] = useState<string>();

  const found = query === undefined ? [] : commands.filter(({ name }) => name.includes(query));
  const isComplete = found.length === 1 && found[0]?.name === query;
  const items = isComplete ? [] : found.map(({ name, command }) => ({ id: name, name, picture: pictureOf(command) }));
  const leave = () => setQuery(undefined);
  const pick = ({ name }: { name: string }) => {
    const [mention] = editor.current?.getPieces() ?? [];
    if (mention) editor.current?.setPieces([mention, { type: 'text', text: `${name} ` }]);
  };
  const choice = useChoice(items, query, pick, leave);
  const title = useOwnText()('commands');
  return {
    onWritten: (pieces: readonly Piece[]) => setQuery(commandIn(pieces, assistant)),
    onKey: choice.onKey,
    leave,
    panel: items.length > 0 && <SuggestList {...choice.list} title={title} style={{ left: 24, bottom: '100%' }} />,
  };
}
