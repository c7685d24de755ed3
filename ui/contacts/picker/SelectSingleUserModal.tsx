import type { DialogProps } from '../../services/dialogs';
import { logger } from '../../services/logger';
import { ContactsService } from '../../services/people';
import { useText } from '../../texts';
import type { Choice } from './choices';
import { SelectUserBaseModalView } from './SelectUserBaseModalView';
import { useDirectoryChoices } from './useDirectoryChoices';

/** Lets the user choose one person from the whole directory. */
export function SelectSingleUserModal({ input, close }: DialogProps<'choosePerson'>) {
  const text = useText();
  const choices = useDirectoryChoices();
  const answer = async ([choice]: readonly Choice[]) => {
    if (choice && 'person' in choice) close((await ContactsService.findByIds(choice.person.id))[0]);
  };
  return (
    <SelectUserBaseModalView
      isSingle
      choices={choices}
      title={text('selectPersonsFirst')}
      fixed={input.fixed}
      onConfirm={chosen => answer(chosen).catch(error => logger.error('SelectSingleUserModal', error))}
      onClose={close}
    />
  );
}
