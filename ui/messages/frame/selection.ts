import type { Message } from '../../../shared/records';
import { isSent, isWithFile, secrecyOf } from '../../services/messages';
import type { TenantConfig } from '../../services/session';

/** Whether the message can be selected, to be forwarded or saved with others. */
export function isSelectable(message: Message, config: TenantConfig) {
  const { type, content } = message;
  if (!isSent(message) || !isWithFile(message) || secrecyOf(content)) return false;
  switch (type) {
    case 'media/image':
      return config.enable_image_send !== 0;
    case 'file/regular-file':
    case 'media/video':
      return config.enable_file_send !== 0;
    default:
      return ['text/plain', 'comment/text-plain', 'extended/links'].includes(type);
  }
}
