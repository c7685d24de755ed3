import { CloseWindowIcon } from '../icons';
import { IconButton } from './IconButton';
import { useOwnText } from './texts';

/** The button with a cross that closes a panel or a dialog. */
export function CloseButton({ onClick }: { onClick(): void }) {
  return <IconButton color="--Ic04" Icon={CloseWindowIcon} title={useOwnText()('close')} onClick={onClick} />;
}
