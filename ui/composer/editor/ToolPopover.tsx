import { Popover, type PopoverProps } from 'antd';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { OnEscape } from '../../widgets/OnEscape';

interface ToolPopoverProps extends Pick<PopoverProps, 'placement'> {
  isOpen: boolean;
  setOpen(isOpen: boolean): void;
  content: ReactNode;
  /** The button that opens it. */
  children: ReactNode;
}

/**
 * What a tool opens beside its button. If it was opened by a key, it gets the keyboard, and gives it back when it is
 * closed without a choice.
 */
export function ToolPopover({ isOpen, setOpen, content, children, placement }: ToolPopoverProps) {
  const box = useRef<HTMLDivElement>(null);
  const opener = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    if (isOpen) opener.current = document.activeElement?.closest('button') ?? null;
    else if (box.current?.contains(document.activeElement)) opener.current?.focus();
  }, [isOpen]);
  const enter = (isOpen: boolean) => {
    if (isOpen && opener.current) box.current?.querySelector<HTMLElement>('button, input')?.focus();
  };
  return (
    <>
      {isOpen && <OnEscape run={() => setOpen(false)} />}
      <Popover
        trigger="click"
        placement={placement}
        open={isOpen}
        onOpenChange={setOpen}
        afterOpenChange={enter}
        content={<div ref={box}>{content}</div>}
      >
        {children}
      </Popover>
    </>
  );
}
