import { useRef } from 'react';
import { ChatEditor, type Editor, EmojiSelector } from '../../composer/editor';
import { Toast } from '../../services/toast';
import { plainText } from '../../services/utils/pieces';
import { useText } from '../../texts';

const mentions = ['all', '张伟', '王芳（财务部）12', 'Lin Chen', '欧阳娜娜', 'Bo', '李雷', 'Bob'].map(
  (display, index) => ({
    id: String(10 + index),
    display,
  }),
);

export function ChatEditors() {
  const text = useText();
  const editor = useRef<Editor>(null);
  return (
    <div style={{ width: 480, border: '1px solid var(--line)', borderRadius: 8 }}>
      <EmojiSelector onSelect={name => editor.current?.insert({ type: 'emoji', name })} />
      <div style={{ height: 96 }}>
        <ChatEditor
          ref={editor}
          placeholder={text('chatInputTip')}
          mentions={mentions}
          onSend={() => {
            Toast.show(plainText(editor.current?.getPieces() ?? []));
            editor.current?.setPieces([]);
          }}
        />
      </div>
    </div>
  );
}
