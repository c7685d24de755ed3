import { type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import './ChatEditor.css';
import { createEditor, type Editor, type EditorOptions } from './createEditor';
import { SuggestList } from './SuggestList';
import { useMentions } from './useMentions';
import { useSendKey } from './useSendKey';

interface ChatEditorProps extends Omit<EditorOptions, 'onMentionTyped' | 'sendKey'> {
  ref?: Ref<Editor>;
  placeholder?: string;
  /** Says to whom one writes, for people who hear the window. */
  receiver?: string;
  /** The id of the element that says how the text is sent, for example as a reply. */
  describedBy?: string;
}

/** The text field for messages and replies. Use `getPieces` to read its content. */
export function ChatEditor({ ref, placeholder, receiver, describedBy, onKey, ...options }: ChatEditorProps) {
  const place = useRef<HTMLDivElement>(null);
  const editor = useRef<Editor>(null);
  const suggestions = useMentions(editor);
  const current = { ...options, sendKey: useSendKey() };
  const latest = useRef<EditorOptions>(current);

  useLayoutEffect(() => {
    latest.current = {
      ...current,
      onKey: event => suggestions.onKey(event) || Boolean(onKey?.(event)),
      onMentionTyped: suggestions.onMentionTyped,
    };
  });
  useLayoutEffect(() => {
    const made = createEditor(place.current as HTMLElement, () => latest.current);
    editor.current = made.editor;
    return made.close;
  }, []);
  useImperativeHandle(ref, () => editor.current as Editor, []);

  return (
    <div className="chat-editor">
      <div className="chat-editor-scroll">
        {/* biome-ignore lint/a11y/useSemanticElements: a text area holds no chips and pictures */}
        <div
          ref={place}
          className="chat-editor-textarea-view"
          role="textbox"
          tabIndex={0}
          aria-multiline
          aria-label={[placeholder, receiver].filter(Boolean).join(' ')}
          aria-describedby={describedBy}
          data-placeholder={placeholder}
        />
      </div>
      {suggestions.list && <SuggestList {...suggestions.list} />}
    </div>
  );
}
