import { useEffect, useId } from 'react';
import { encoded } from '../../shared/encoded';

const FIELD = '[role=textbox], input[type=text]';

/**
 * For lists in which the arrow keys choose a row while the focus stays in a text field. The field names the chosen row,
 * so that screen readers read it out. `row` is its key; the list and its rows must get the ids that are answered.
 */
export function useSpokenRow(row?: string) {
  const list = useId();
  const idOf = (key: string) => list + encoded(key); // an id must not contain blanks
  const spoken = row === undefined ? undefined : idOf(row);
  useEffect(() => {
    if (!spoken) return;
    let field: Element | undefined;
    const leave = () => {
      field?.removeAttribute('aria-controls');
      field?.removeAttribute('aria-activedescendant');
    };
    const enter = () => {
      leave();
      if (!document.activeElement?.matches(FIELD)) return;
      field = document.activeElement;
      field.setAttribute('aria-controls', list);
      field.setAttribute('aria-activedescendant', spoken);
    };
    enter();
    document.addEventListener('focusin', enter);
    return () => {
      document.removeEventListener('focusin', enter);
      leave();
    };
  }, [list, spoken]);
  return { list, idOf };
}
