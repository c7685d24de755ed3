import type { UpdateRefusal } from '../../../shared/contract';
import { refusals, useOwnText } from '../texts';

/** The text for a failed update. Errors without a text of their own are shown as they come. */
export function useRefusal() {
  const ownText = useOwnText();
  return (message: string) => (Object.hasOwn(refusals, message) ? ownText(message as UpdateRefusal) : message);
}
