import { useRef } from 'react';
import { Provider } from 'react-redux';
import { ChatFooter } from '../../composer';
import { ChatEditor, type Editor, EmojiSelector } from '../../composer/editor';
import { Toast } from '../../services/toast';
import { plainText } from '../../services/utils/pieces';
import { type ActiveChannel, RootStore } from '../../store';
import { useText } from '../../texts';

const names = ['all', '张伟', '王芳（财务部）12', 'Lin Chen', '欧阳娜娜', 'Bo', '李雷', 'Bob'];
const membersDisplay = names.map((display, index) => ({ id: String(10 + index), display }));
const activeChannel = { id: 'c1', type: 'GROUP', name: '项目组', title: '项目组' } as ActiveChannel;
RootStore.dispatch({ type: 'OPEN_CHANNEL', activeChannel });
RootStore.dispatch({ type: 'LOAD_MEMBERS', membersDisplay });

export function ChatEditors() {
  const text = useText();
  const editor = useRef<Editor>(null);
  return (
    <Provider store={RootStore}>
      <div style={{ width: 480, border: '1px solid var(--line)', borderRadius: 8 }}>
        <EmojiSelector onSelect={name => editor.current?.insert({ type: 'emoji', name })} />
        <div style={{ height: 96 }}>
          <ChatEditor
            ref={editor}
            placeholder={text('enterMessage')}
            onSend={() => {
              Toast.show(plainText(editor.current?.getPieces() ?? []));
              editor.current?.setPieces([]);
            }}
          />
        </div>
      </div>
    </Provider>
  );
}

RootStore.dispatch({
  type: 'UPDATE_CONFIG',
  config: { CommandPanel: { all: { commands: [{ name: '写日报', command: 'create_daily' }] } } },
});

export const ChatFooters = () => (
  <Provider store={RootStore}>
    <div style={{ width: 640, border: '1px solid var(--line)' }}>
      <ChatFooter />
    </div>
  </Provider>
);
