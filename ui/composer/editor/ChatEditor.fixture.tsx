import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import '../../../desktop/page/memory.fixture';
import { EVERYBODY, type Piece } from '../../../shared/records';
import { type ActiveChannel, RootStore } from '../../store';
import { applyTheme } from '../../theme';
import { Surroundings } from '../../widgets/Surroundings';
import { ChatEditor, type Editor } from '.';

/** What the tests use of the editor's page. */
export interface EditorPage {
  editors: Editor[];
  sent: Piece[][];
}

const page: EditorPage = { editors: [], sent: [] };
Object.assign(window, page);
applyTheme('light');

const names = ['all', 'Ann Li', 'Bo', 'Li An', 'Bob'];
const membersDisplay = names.map((display, index) => ({
  ...{ id: index ? `p${index}` : EVERYBODY, display },
  name_global: display === 'Bo' ? 'Robert' : null,
}));
RootStore.dispatch({ type: 'OPEN_CHANNEL', activeChannel: { id: 'c', type: 'GROUP' } as ActiveChannel });
RootStore.dispatch({ type: 'LOAD_MEMBERS', membersDisplay });

const editor = (index: number) => (
  <ChatEditor
    ref={editor => {
      if (editor) page.editors[index] = editor;
    }}
    placeholder="Message"
    onSend={() => page.sent.push(page.editors[index]?.getPieces() ?? [])}
    onFiles={files => page.editors[index]?.insert({ type: 'picture', source: `data:${files[0]?.type},` })}
  />
);
createRoot(document.body).render(
  <StrictMode>
    <Provider store={RootStore}>
      <Surroundings>
        <div style={{ height: 300, marginTop: 200 }}>{editor(0)}</div>
        <div style={{ height: 100 }}>{editor(1)}</div>
      </Surroundings>
    </Provider>
  </StrictMode>,
);
