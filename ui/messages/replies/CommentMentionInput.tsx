import { type RefObject, useEffect } from 'react';
import type { Piece } from '../../../shared/records';
import { ChatEditor, type Editor } from '../../composer/editor';
import { piecesOf, plainText } from '../../services/utils/pieces';

/** Each mention ends with a space. */
const markupOf = (pieces: readonly Piece[]) =>
  pieces
    .map(piece => (piece.type === 'mention' ? `[@#${piece.name}#](ravo-contact://${piece.id}) ` : plainText([piece])))
    .join('');
export const piecesIn = (value: string) => piecesOf(value.replace(/(\]\(ravo-contact:\/\/\d+\)) /g, '$1'));

interface CommentMentionInputProps {
  /** Mentions have the form "[@#NAME#](ravo-contact://ID) ". */
  value: string;
  placeholder: string;
  inputRef: RefObject<Editor | null>;
  onChange(value: string): void;
  onSend(): void;
}

/** The field for a reply, which gets the focus. In a group, "@" offers its members. */
export function CommentMentionInput({ value, inputRef, onChange, ...editor }: CommentMentionInputProps) {
  const read = () => markupOf(inputRef.current?.getPieces() ?? []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is written here already stands there
  useEffect(() => {
    if (read() !== value) inputRef.current?.setPieces(piecesIn(value));
  }, [value]);
  useEffect(() => inputRef.current?.focus(), [inputRef]);
  return <ChatEditor ref={inputRef} onChange={() => onChange(read())} {...editor} />;
}
