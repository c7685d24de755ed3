import { type DragEvent, useEffect, useRef, useState } from 'react';

/**
 * A drag from another program may end without a word, and says none either while it is held still. The pointer moves in
 * the page only after its end; if it is elsewhere by then, the sign goes after this time.
 */
const SILENCE_MS = 30_000;

/** Takes files that are dropped on an element: `isDropping` is true while they are held over it. */
export function useFileDrop(isAllowed: boolean, take: (files: File[]) => void) {
  const [isDropping, setDropping] = useState(false);
  const ending = useRef<ReturnType<typeof setTimeout>>(undefined);
  const end = () => setDropping(false);
  useEffect(() => {
    if (!isDropping) return undefined;
    const stop = () => setDropping(false);
    addEventListener('pointermove', stop);
    return () => {
      clearTimeout(ending.current);
      removeEventListener('pointermove', stop);
    };
  }, [isDropping]);
  const isTaken = ({ dataTransfer }: DragEvent) => isAllowed && dataTransfer.types.includes('Files');
  const hold = (event: DragEvent) => {
    if (!isTaken(event)) return;
    event.preventDefault();
    setDropping(true);
    clearTimeout(ending.current);
    ending.current = setTimeout(end, SILENCE_MS);
  };
  const dropArea = {
    onDragEnter: hold, // one that stops where it came in is told by this alone
    onDragOver: hold,
    onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
      if (!currentTarget.contains(relatedTarget as Node | null)) end();
    },
    onDropCapture(event: DragEvent) {
      if (!isTaken(event)) return;
      event.preventDefault();
      event.stopPropagation();
      end();
      take([...event.dataTransfer.files]);
    },
  };
  return { isDropping, dropArea };
}
