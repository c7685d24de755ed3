import { Watermark } from 'antd';
import type { CSSProperties, ReactNode } from 'react';
import { getCssVariable, useAppTheme } from '../theme';

interface UserWatermarkProps {
  isDisplay: boolean;
  /** The user's name in the directory; without one, that of the last sign-in stands in. */
  name?: string;
  style?: CSSProperties;
  children?: ReactNode;
}

/** Lays the user's name over its content, again and again, so that a photograph of the screen tells whose it was. */
export function UserWatermark({ isDisplay, name, style, children }: UserWatermarkProps) {
  useAppTheme(); // the canvas that the marks are painted on can't say `var(…)`
  if (!isDisplay) return children;
  return (
    <Watermark
      content={name || localStorage.getItem('usernamezh') || ''}
      rotate={-15}
      gap={[300, 20]}
      font={{ fontSize: 14, fontWeight: 300, textAlign: 'center', color: getCssVariable('--Te12') }}
      style={style}
    >
      {children}
    </Watermark>
  );
}
