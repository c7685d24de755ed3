import { Checkbox } from 'antd';
import type { Message } from '../../../shared/records';
import { getMyLocalTenantConfig } from '../../services/session';
import { useAppDispatch, useAppState } from '../../store';
import { toggleSelected } from '../../store/chat/messageActions';
import { isSelectable } from './selection';

/** The check box of a message while messages are being selected. It reacts to clicks on the whole row. */
export function Tick({ message, label }: { message: Message; label: string }) {
  const dispatch = useAppDispatch();
  const isTicked = useAppState(({ chat }) => chat.selectedMsgs?.some(({ id }) => id === message.id));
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
