import type { Message } from '../../../shared/records';
import { isSent } from '../../services/messages';
import type { TenantConfig } from '../../services/session';

/** Whether the message can be ticked, to be sent on with others or kept. */
export function isSelectable(message: Message, config: TenantConfig) {
  const { type, content } = message;
  if (!isSent(message) || content.messageType === 'text/burn') return false;
  switch (type) {
    case 'text/plain':
      return !(content.whispers as string[] | undefined)?.length;
    case 'media/image':
      return config.enable_image_send !== 0;
    case 'file/regular-file':
    case 'media/video':
      return config.enable_file_send !== 0;
    default:
      return type === 'comment/text-plain' || type === 'extended/links';
  }
}
