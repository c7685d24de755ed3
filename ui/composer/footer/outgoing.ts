import type { ComposerMode } from '../../../shared/records';
import type { OutgoingMessage } from '../../services/messages';
import type { Outgoing } from '../../services/utils/pieces';

/**
 * Makes a message from a text: a plain one, one for some people only, one that is deleted after reading, or a reply.
 */
export function messageOf(
  written: Extract<Outgoing, { text: string }>,
  mode?: ComposerMode,
): OutgoingMessage<'text/plain' | 'comment/text-plain'> {
  switch (mode?.kind) {
    case 'reply':
      return { type: 'comment/text-plain', ...written, message: mode.message.id };
    case 'whisper':
      return { type: 'text/plain', ...written, whispers: mode.users.map(({ id }) => id) };
    case 'burn':
      return { type: 'text/plain', ...written, messageType: 'text/burn' };
    default:
      return { type: 'text/plain', ...written };
  }
}
