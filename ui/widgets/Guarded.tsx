import type { ReactNode } from 'react';
import { useText } from '../texts';
import { ErrorBoundary } from './ErrorBoundary';
import { FaceText } from './ListFaces';
import { useOwnText } from './texts';

/** Around each page and panel: what fails in it leaves the others alone, and can be tried again. */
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
