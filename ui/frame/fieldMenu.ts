import { useEffect } from 'react';
import { desktop } from '../../desktop/page';
import { openMenu } from '../services/menu';
import { useText } from '../texts';
import { useOwnText } from './texts';

export const FIELDS =
  'textarea, input:not([type=checkbox], [type=radio], [type=button], [type=range]), [contenteditable]';

/**
 * Opens a menu at a right click in any text field, unless the field has a menu of its own and has called
 * `preventDefault`.
 */
export function useFieldMenu() {
  const text = useText();
  const ownText = useOwnText();
  useEffect(() => {
    const open = (event: MouseEvent) => {
      const field = (event.target as Element).closest?.(FIELDS);
      if (!field || event.defaultPrevented || field.matches(':disabled')) return;
      const edit = (command: string) => () => void document.execCommand(command);
      const can = (command: string) => document.queryCommandEnabled(command);
      openMenu(event, [
        { text: ownText('cut'), isDisabled: !can('cut'), run: edit('cut') },
        { text: text('copy'), isDisabled: !can('copy'), run: edit('copy') },
        { text: ownText('paste'), isDisabled: !can('insertText'), run: desktop.paste },
        'line',
        { text: text('selectAll'), run: edit('selectAll') },
      ]);
    };
    document.addEventListener('contextmenu', open);
    return () => document.removeEventListener('contextmenu', open);
  }, [text, ownText]);
}
