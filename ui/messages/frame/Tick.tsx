import { Checkbox } from 'antd';
import type { Message } from '../../../shared/records';
import { getMyLocalTenantConfig } from '../../services/session';
import { useAppDispatch, useAppState } from '../../store';
import { toggleSelected } from '../../store/chat/messageActions';
import { isSelectable } from './selection';

/** While messages are chosen, each has a box to be ticked, and a click anywhere on the row does it as well. */
export function Tick({ message, label }: { message: Message; label: string }) {
  const dispatch = useAppDispatch();
  const isTicked = useAppState(({ chat }) => chat.selectedMultipleSelectionMsgs?.some(({ id }) => id === message.id));
  return (
    <Checkbox
      className="message-tick"
      checked={isTicked}
      disabled={!isSelectable(message, getMyLocalTenantConfig())}
      aria-label={label}
      onChange={() => dispatch(toggleSelected(message))}
    />
  );
}
