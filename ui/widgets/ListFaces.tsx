import { Button } from 'antd';
import type { CSSProperties, ReactNode } from 'react';
import { useText } from '../texts';
import { EmptyPicture, type EmptyPictureName } from './EmptyPicture';
import { StateMark } from './StateMark';
import { useOwnText } from './texts';
import './ListFaces.css';

interface FaceTextProps {
  text: string;
  picture?: EmptyPictureName;
  /** Shows the text as an error. */
  isFailure?: boolean;
  /** A button for what the user can do about it. */
  action?: { text: string; run: () => void };
}

/** A sentence in the middle of an empty place, with a button if the user can do something there. */
export const FaceText = ({ text, picture, isFailure, action }: FaceTextProps) => (
  <div className="face-text" role={isFailure ? 'alert' : 'status'}>
    {isFailure && <StateMark kind="error" />}
    {picture && <EmptyPicture name={picture} />}
    <p>{text}</p>
    {action && <Button onClick={action.run}>{action.text}</Button>}
  </div>
);

interface SkeletonProps {
  rows?: number;
  /** Height of a row in pixels. */
  height?: number;
  hasPicture?: boolean;
}

/** Grey rows in the shape of the expected ones, for what takes longer than a moment. */
const Skeleton = ({ rows = 8, height = 64, hasPicture = true }: SkeletonProps) => (
  <div className="skeleton" role="status" aria-label={useOwnText()('loading')}>
    {Array.from({ length: rows }, (_, row) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: all are alike
      <div key={row} style={{ height, '--row': row } as CSSProperties}>
        {hasPicture && <i />}
        <p>
          <b />
          {height >= 48 && <b />}
        </p>
      </div>
    ))}
  </div>
);

interface ListFacesProps extends SkeletonProps {
  /** How far the loading has got, with the values of the store; undefined before it has begun. */
  state?: 'start' | 'success' | 'error';
  isEmpty: boolean;
  /** Says what the list would show. */
  emptyText: string;
  emptyPicture?: EmptyPictureName;
  emptyAction?: FaceTextProps['action'];
  failedText?: string;
  onRetry?: () => void;
  /** The rows. They stay visible while the list is loaded again, also if that fails. */
  children: ReactNode;
}

/** A list in one of its four states: loading, empty, failed, or with rows. */
export function ListFaces(props: ListFacesProps) {
  const text = useText();
  const ownText = useOwnText();
  const { state, isEmpty, emptyText, emptyPicture, emptyAction, failedText, onRetry, children, ...skeleton } = props;
  if (!isEmpty) return children;
  if (state === 'success') return <FaceText text={emptyText} picture={emptyPicture} action={emptyAction} />;
  if (state !== 'error') return <Skeleton {...skeleton} />;
  const retry = onRetry && { text: text('retry'), run: onRetry };
  return <FaceText isFailure text={failedText ?? ownText('loadFailed')} action={retry} />;
}
