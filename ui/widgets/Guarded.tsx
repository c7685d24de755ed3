import type { ReactNode } from 'react';
import { useText } from '../texts';
import { ErrorBoundary } from './ErrorBoundary';
import { FaceText } from './ListFaces';
import { useOwnText } from './texts';

/** Put around each page and panel: if one fails, the others go on working, and the user can try it again. */
export function GuardedPart({ children }: { children: ReactNode }) {
  const text = useText();
  const failure = useOwnText()('viewFailed');
  return (
    <ErrorBoundary
      fallback={retry => <FaceText isFailure text={failure} action={{ text: text('retry'), run: retry }} />}
    >
      {children}
    </ErrorBoundary>
  );
}
