import { useEffect } from 'react';

/** Sets the title that the desktop shows for this window, as long as the component exists. */
export function useWindowTitle(title: string) {
  useEffect(() => {
    const { title: before } = document;
    document.title = title;
    return () => void (document.title = before);
  }, [title]);
}
