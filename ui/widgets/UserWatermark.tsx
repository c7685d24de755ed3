import { Watermark } from 'antd';
import { type CSSProperties, type ReactNode, useEffect, useState } from 'react';
import { database } from '../services/database';
import { logger } from '../services/logger';
import { useSession } from '../services/session/useSession';
import { getCssVariable, useAppTheme } from '../theme';

interface UserWatermarkProps {
  isDisplay: boolean;
  /** Of the box around the marked content. */
  style?: CSSProperties;
  children?: ReactNode;
}

/** The user's name in the directory; until that has come, the one of the last sign-in. */
function useOwnName(isNeeded: boolean) {
  const id = useSession(({ profile }) => profile?.id);
  const [name, setName] = useState<string | null>();
  useEffect(() => {
    if (!isNeeded || !id) return;
    database.query('getContactById', { uid: String(id), useControl: false }).then(
      contact => setName(contact?.name),
      error => logger.error('UserWatermark', error),
    );
  }, [isNeeded, id]);
  return name || localStorage.getItem('usernamezh') || '';
}

/** Lays the user's name over its content, again and again, so that a photograph of the screen tells whose it was. */
export function UserWatermark({ isDisplay, style, children }: UserWatermarkProps) {
  useAppTheme(); // the canvas that the marks are painted on can't say `var(…)`
  const name = useOwnName(isDisplay);
  return (
    // The same box with and without marks: what it holds stays as it is when they are switched.
    <div style={isDisplay ? { position: 'relative', ...style } : { display: 'contents' }}>
      {children}
      {isDisplay && (
        <Watermark
          content={name}
          rotate={-15}
          gap={[300, 20]}
          font={{ fontSize: 14, fontWeight: 300, textAlign: 'center', color: getCssVariable('--Te12') }}
          style={{ position: 'absolute', inset: 0, pointerEvents: 'none' }}
        />
      )}
    </div>
  );
}
