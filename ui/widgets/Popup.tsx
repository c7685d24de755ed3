import { cloneElement, type ReactElement, useState } from 'react';
import { OnEscape } from './OnEscape';

interface Opening {
  open?: boolean;
  onOpenChange?(isOpen: boolean): void;
}

/** Around each control of the widget library that opens something beside it, so that Escape closes that alone. */
export function Popup({ children }: { children: ReactElement<Opening> }) {
  const [open, setOpen] = useState(false);
  return (
    <>
      {open && <OnEscape run={() => setOpen(false)} />}
      {cloneElement(children, { open, onOpenChange: setOpen })}
    </>
  );
}
