import { CloseWindowIcon } from '../icons';
import { useOwnText } from './ownTexts';

/** The cross in the head of what it closes. */
export function CloseButton({ onClick }: { onClick(): void }) {
  const name = useOwnText()('close');
  return (
    <button type="button" className="icon-button" title={name} aria-label={name} onClick={onClick}>
      <CloseWindowIcon width={20} height={20} color="--Ic04" />
    </button>
  );
}
