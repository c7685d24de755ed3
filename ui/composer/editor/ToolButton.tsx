import { Button, type ButtonProps } from 'antd';
import type { ComponentType } from 'react';
import type { IconProps } from '../../icons';

interface ToolButtonProps extends Omit<ButtonProps, 'icon' | 'title'> {
  title: string;
  icon: ComponentType<IconProps>;
}

/** One of the tools above a text. */
export const ToolButton = ({ title, icon: Icon, disabled, ...button }: ToolButtonProps) => (
  <Button
    type="text"
    title={title}
    aria-label={title}
    disabled={disabled}
    icon={<Icon width={20} height={20} color={disabled ? '--Ic09' : '--Ic04'} />}
    {...button}
  />
);
