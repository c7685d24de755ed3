import { useEffect, useId } from 'react';

const FIELD = '[role=textbox], input[type=text]';

/**
 * The arrows walk through a list while the keyboard stays in a field: the field names the row that they have reached, or
 * who can't see it would hear nothing. `row` is its key; the list and its rows bear the ids that are answered.
 */
export function useSpokenRow(row?: string) {
  const list = useId();
  const idOf = (key: string) => list + encodeURIComponent(key); // an id holds no blanks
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
