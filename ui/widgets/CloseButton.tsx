import { CloseWindowIcon } from '../icons';
import { IconButton } from './IconButton';
import { useOwnText } from './texts';

/** The cross in the head of what it closes. */
export function CloseButton({ onClick }: { onClick(): void }) {
  return <IconButton color="--Ic04" Icon={CloseWindowIcon} title={useOwnText()('close')} onClick={onClick} />;
}
