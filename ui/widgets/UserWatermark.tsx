import { Watermark } from 'antd';
import type { CSSProperties, ReactNode } from 'react';
import { usePerson } from '../services/people';
import { useSession } from '../services/session';
import { getCssVariable, useAppTheme } from '../theme';

interface UserWatermarkProps {
  isDisplay: boolean;
  /** Style of the box around the marked content. */
  style?: CSSProperties;
  children?: ReactNode;
}

/** Repeats the user's name all over the content, so that a photograph of the screen shows who took it. */
export function UserWatermark({ isDisplay, style, children }: UserWatermarkProps) {
  useAppTheme(); // draws again when the theme changes: a canvas paints the marks, which can't use `var(…)`
  const id = useSession(({ profile }) => profile?.id);
  const person = usePerson(isDisplay && id ? String(id) : '');
  return (
    // The box is always there, so that switching the marks doesn't create its content anew.
    <div style={isDisplay ? { position: 'relative', isolation: 'isolate', ...style } : { display: 'contents' }}>
      {children}
      {isDisplay && (
        <Watermark
          content={person?.name || localStorage.getItem('usernamezh') || ''}
          rotate={-15}
          gap={[300, 20]}
          font={{ fontSize: 14, fontWeight: 300, textAlign: 'center', color: getCssVariable('--Te12') }}
          style={{ position: 'absolute', inset: 0, pointerEvents: 'none' }}
        />
      )}
    </div>
  );
}
