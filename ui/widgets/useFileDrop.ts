import { type DragEvent, useEffect, useRef, useState } from 'react';

/** A drag from another program may end without a word. While it moves, it is told several times a second. */
const SILENCE_MS = 2000;

/** Takes files that are dropped on an element: `isDropping` is true while they are held over it. */
export function useFileDrop(isAllowed: boolean, take: (files: File[]) => void) {
  const [isDropping, setDropping] = useState(false);
  const ending = useRef<ReturnType<typeof setTimeout>>(undefined);
  const end = () => {
    clearTimeout(ending.current);
    setDropping(false);
  };
  useEffect(() => () => clearTimeout(ending.current), []);
  const isTaken = ({ dataTransfer }: DragEvent) => isAllowed && dataTransfer.types.includes('Files');
  const dropArea = {
    onDragOver(event: DragEvent) {
      if (!isTaken(event)) return;
      event.preventDefault();
      setDropping(true);
      clearTimeout(ending.current);
      ending.current = setTimeout(end, SILENCE_MS);
    },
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
