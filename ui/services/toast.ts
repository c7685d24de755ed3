import { type MessageKey, storedText } from '../texts';
import { toasts } from './notices';

const SHOWN_MS = 2000;

/** One short notice at a time. */
export const Toast = {
  showTextWithKey: (key: MessageKey) => Toast.show(storedText(key) ?? ''),
  show: (text: string) => void toasts.show({ text, kind: 'plain' }, SHOWN_MS),
  showError: (text: string) => void toasts.show({ text, kind: 'error' }, SHOWN_MS),
  showSuccess: (text: string) => void toasts.show({ text, kind: 'success' }, SHOWN_MS),
  /** Stays until `hideToast` is called with the same key. */
  showLoading: (text: string, key: string) => void toasts.show({ text, kind: 'loading', id: key }),
  hideToast: (key?: string) => (key === undefined ? toasts.hideAll() : toasts.hide(key)),
};
