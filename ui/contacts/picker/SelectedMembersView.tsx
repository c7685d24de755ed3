import { Virtuoso } from 'react-virtuoso';
import { DeleteIcon } from '../../icons';
import { useDirectoryName } from '../../services/people';
import { useText } from '../../texts';
import { type Choice, findNamesakes, keyOf } from './choices';
import { ChoicePicture, PersonText } from './OrganizationSelectList';

/** The chosen people and departments, in the order in which they were chosen. */
export function SelectedMembersView({
  chosen,
  onRemove,
}: {
  chosen: readonly Choice[];
  onRemove(choice: Choice): void;
}) {
  const text = useText();
  const nameOf = useDirectoryName();
  const namesakes = findNamesakes(chosen, nameOf);
  return (
    <Virtuoso
      className="choice-box"
      data={chosen}
      fixedItemHeight={52}
      initialItemCount={Math.min(chosen.length, 12)}
      computeItemKey={(_, choice) => keyOf(choice)}
      itemContent={(_, choice) => {
        const name = nameOf('dept' in choice ? choice.dept : choice.person);
        return (
          <div className="chosen-row">
            <ChoicePicture person={'person' in choice ? choice.person : undefined} />
            {'person' in choice ? (
              <PersonText person={choice.person} namesakes={namesakes} />
            ) : (
              <span className="choice-text" title={name}>
                {name}
              </span>
            )}
            <button
              type="button"
              tabIndex={-1}
              aria-label={`${text('remove')} ${name}`}
              onClick={() => onRemove(choice)}
            >
              <DeleteIcon width={16} height={16} color="--Ic10" />
            </button>
          </div>
        );
      }}
    />
  );
}
