import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { ComposerMode, Draft, Piece } from '../../../shared/records';
import { useAppDispatch, useAppState } from '../../store';
import type { Editor } from '../editor';
import { clearDraftMsg, isBlank, leaveDraftMsg, saveDraftMsg } from './drafts';

/** So long after a key, at the latest, the draft is stored. */
const LONGEST_MS = 200;

/** Brings a conversation's draft into its editor, keeps it while somebody writes, and leaves it behind at the end. */
export function useDraft(channelId: string, editor: RefObject<Editor | null>) {
  const dispatch = useAppDispatch();
  const waiting = useAppState(({ chat }) => chat.draftMsg);
  const [mode, setModeState] = useState<ComposerMode>();
  const draft = useRef<Draft>({ pieces: [] });
  const timer = useRef<number>(undefined);

  const save = () => {
    timer.current = undefined;
    saveDraftMsg(channelId, draft.current);
  };
  const change = (part: Partial<Draft>) => {
    draft.current = { ...draft.current, ...part };
    timer.current ??= window.setTimeout(save, LONGEST_MS);
  };
  const setMode = (mode?: ComposerMode) => {
    setModeState(mode);
    change({ mode });
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: a draft is taken once, when it comes
  useLayoutEffect(() => {
    if (!waiting) return;
    if (isBlank(draft.current)) {
      editor.current?.setPieces(waiting.pieces);
      setMode(waiting.mode);
    } else editor.current?.insert(...waiting.pieces); // a recalled text joins what is being written
    editor.current?.focus();
    dispatch(clearDraftMsg());
  }, [waiting]);
  useEffect(
    () => () => {
      clearTimeout(timer.current);
      timer.current = undefined;
      dispatch(leaveDraftMsg(channelId, draft.current));
    },
    [channelId, dispatch],
  );

  // The program ends right after a key.
  useEffect(() => {
    const saveLast = () => timer.current && save();
    addEventListener('pagehide', saveLast);
    return () => removeEventListener('pagehide', saveLast);
  });

  return {
    mode,
    setMode,
    onWritten: (pieces: Piece[]) => change({ pieces }),
    /** It was sent: it must not be there again after a sudden end. */
    clear() {
      editor.current?.setPieces([]);
      setMode();
      saveDraftMsg(channelId, draft.current);
    },
  };
}
