import type { UpdateRefusal } from '../../../shared/messages';
import { refusals, useOwnText } from '../texts';

/** The reason of a failed update in the user's words, where there are any. */
export function useRefusal() {
  const ownText = useOwnText();
  return (message: string) => (Object.hasOwn(refusals, message) ? ownText(message as UpdateRefusal) : message);
}
