import { Watermark } from 'antd';
import type { CSSProperties, ReactNode } from 'react';
import { usePerson } from '../services/people';
import { useSession } from '../services/session';
import { getCssVariable, useAppTheme } from '../theme';

interface UserWatermarkProps {
  isDisplay: boolean;
  /** Of the box around the marked content. */
  style?: CSSProperties;
  children?: ReactNode;
}

/** Lays the user's name over its content, again and again, so that a photograph of the screen tells whose it was. */
export function UserWatermark({ isDisplay, style, children }: UserWatermarkProps) {
  useAppTheme(); // the canvas that the marks are painted on can't say `var(…)`
  const id = useSession(({ profile }) => profile?.id);
  const person = usePerson(isDisplay && id ? String(id) : '');
  return (
    // The same box with and without marks: what it holds stays as it is when they are switched.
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
