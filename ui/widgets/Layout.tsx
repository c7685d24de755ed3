import type { CSSProperties, MouseEvent, ReactNode, Ref } from 'react';
import './Layout.css';

interface BoxProps {
  className?: string;
  setRef?: Ref<HTMLDivElement>;
  onClick?: (event: MouseEvent<HTMLDivElement>) => void;
  children?: ReactNode;
}

/** A row with its items centred vertically. */
export function HorizontalLayout({
  className = '',
  setRef,
  ...rest
}: BoxProps & { style?: CSSProperties; onContextMenu?: (event: MouseEvent<HTMLDivElement>) => void }) {
  return <div className={`layout-horizontal ${className}`} ref={setRef} {...rest} />;
}

export function VerticalLayout({ className = '', setRef, ...rest }: BoxProps) {
  return <div className={`layout-vertical ${className}`} ref={setRef} {...rest} />;
}
