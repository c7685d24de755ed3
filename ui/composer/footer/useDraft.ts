import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { ComposerMode, Draft, Piece } from '../../../shared/records';
import { beforeLeaving } from '../../services/here';
import { Toast } from '../../services/toast';
import { pause } from '../../services/utils/waiting';
import { useAppDispatch, useAppState } from '../../store';
import type { Editor } from '../editor';
import { useOwnText } from '../texts';
import { refuse } from './attachments';
import { areForOthers, clearDraftMsg, isBlank, leaveDraftMsg, saveDraftMsg, saveDraftsAgain } from './drafts';

/** The draft is stored at most this long after a key. */
const LONGEST_MS = 200;

/**
 * Puts a conversation's draft into its editor, stores it while the user writes, and hands it back when the editor is
 * closed.
 */
export function useDraft(channelId: string, editor: RefObject<Editor | null>) {
  const dispatch = useAppDispatch();
  const ownText = useOwnText();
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
    if (timer.current) return;
    timer.current = window.setTimeout(save, LONGEST_MS);
    void beforeLeaving(pause(LONGEST_MS)); // by then it is stored
  };
  const setMode = (mode?: ComposerMode) => {
    setModeState(mode);
    change({ mode });
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: a draft is taken once, when it comes
  useLayoutEffect(() => {
    if (!waiting) return;
    const { pieces, mode } = draft.current;
    if (isBlank(draft.current)) {
      editor.current?.setPieces(waiting.pieces);
      setMode(waiting.mode);
    } else if (areForOthers(mode, waiting.mode)) {
      Toast.show(ownText('otherReaders'));
      // The text of a recalled message is added to what is being written. If one of them is a secret, both are.
    } else if (!(waiting.mode && pieces.some(({ type }) => type === 'picture') && refuse(waiting.mode.kind))) {
      editor.current?.insert(...waiting.pieces);
      if (waiting.mode && (!mode || mode.kind === 'reply')) setMode(waiting.mode);
    }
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

  // Stores the last keys if the page is closed right after them, and all again.
  useEffect(() => {
    const saveLast = () => {
      if (timer.current || !isBlank(draft.current)) save();
      dispatch(saveDraftsAgain());
    };
    addEventListener('pagehide', saveLast);
    return () => removeEventListener('pagehide', saveLast);
  });

  return {
    mode,
    setMode,
    onWritten: (pieces: Piece[]) => change({ pieces }),
    /** Called when the text was sent: deletes the draft, so that it doesn't come back after a crash. */
    clear() {
      editor.current?.setPieces([]);
      setMode();
      saveDraftMsg(channelId, draft.current);
    },
  };
}
