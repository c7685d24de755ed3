import { useEffect } from 'react';

/** What the desktop calls this window in its lists, as long as the view is there. */
export function useWindowTitle(title: string) {
  useEffect(() => {
    const { title: before } = document;
    document.title = title;
    return () => void (document.title = before);
  }, [title]);
}
