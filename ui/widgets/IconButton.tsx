import type { ComponentProps, ComponentType } from 'react';
import type { IconProps } from '../icons';

interface IconButtonProps extends ComponentProps<'button'> {
  Icon: ComponentType<IconProps>;
  /** Says what the button does, as a tooltip and to screen readers. */
  title: string;
  isSmall?: boolean;
  color?: IconProps['color'];
}

/** A button with nothing but a picture. */
export function IconButton({ Icon, title, isSmall, color = '--Ic03', className, ...button }: IconButtonProps) {
  const classes = ['icon-button', isSmall && 'icon-button-small', className];
  return (
    <button type="button" title={title} aria-label={title} className={classes.filter(Boolean).join(' ')} {...button}>
      <Icon color={button.disabled ? '--Ic09' : color} isPointer={false} />
    </button>
  );
}
