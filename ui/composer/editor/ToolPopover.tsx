import { Popover, type PopoverProps } from 'antd';
import { type ReactNode, useRef } from 'react';

interface ToolPopoverProps extends Pick<PopoverProps, 'placement'> {
  isOpen: boolean;
  setOpen(isOpen: boolean): void;
  content: ReactNode;
  /** The button that opens it. */
  children: ReactNode;
}

/** What a tool opens beside itself. It takes the keyboard, and gives it back when it is closed without a choice. */
export function ToolPopover({ isOpen, setOpen, content, children, placement }: ToolPopoverProps) {
  const box = useRef<HTMLDivElement>(null);
  const opener = useRef<Element>(null);
  const change = (isOpen: boolean) => {
    if (isOpen) opener.current = document.activeElement;
    else if (box.current?.contains(document.activeElement)) (opener.current as HTMLElement | null)?.focus();
    setOpen(isOpen);
  };
  return (
    <Popover
      trigger="click"
      placement={placement}
      open={isOpen}
      onOpenChange={change}
      afterOpenChange={isOpen => isOpen && box.current?.querySelector<HTMLElement>('button, input')?.focus()}
      content={<div ref={box}>{content}</div>}
    >
      {children}
    </Popover>
  );
}
