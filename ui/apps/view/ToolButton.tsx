/*
 * Draws a small icon button with its name as tooltip; when off, it is disabled and its icon gets
 * another colour and no pointer.
 */
import type { ComponentType } from 'react';
import type { IconProps } from '../../icons';

interface ToolButtonProps {
  Icon: ComponentType<IconProps>;
  name: string;
  isOff?: boolean;
  run(): void;
}

/** One of the buttons above a web page. */
export const ToolButton = ({ Icon, name, isOff = false, run }: ToolButtonProps) => (
  <button type="button" className="icon-button icon-button-small" title={name} disabled={isOff} onClick={run}>
    <Icon color={isOff ? '--Ic09' : '--Ic03'} isPointer={!isOff} />
  </button>
);
