import { useEffect } from 'react';

/**
 * Text that is copied together with pictures is copied alone: the browser would add where they lie, and other programs
 * would learn the user's folders and account.
 */
export function useCopying() {
  useEffect(() => {
    const copy = (event: ClipboardEvent) => {
      const selection = getSelection();
      if (event.defaultPrevented || !selection?.rangeCount) return;
      const marked = selection.getRangeAt(0);
      const pictures = [...document.querySelectorAll('img')].filter(({ src }) => src.startsWith(location.origin));
      if (!pictures.some(picture => marked.intersectsNode(picture))) return;
      event.clipboardData?.setData('text/plain', String(selection));
      event.preventDefault();
    };
    addEventListener('copy', copy);
    return () => removeEventListener('copy', copy);
  }, []);
}
