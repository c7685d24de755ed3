import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { memoryPage } from '../../../desktop/page/memory';
import type { Piece } from '../../../shared/records';
import type { ActiveChannel } from '../../store';
import { applyTheme } from '../../theme';
import { Surroundings } from '../../widgets/Surroundings';
import { ChatEditor, type Editor } from '.';

/** What the tests of the editor reach from outside of its page. */
export interface EditorPage {
  editors: Editor[];
  sent: Piece[][];
}

const page: EditorPage = { editors: [], sent: [] };
Object.assign(window, page);
applyTheme('light');

const names = ['Ann Li', 'Bo', 'Li An', 'Bob'];
memoryPage.answer('db_query', () => names.map((name, index) => ({ id: `p${index}`, name })));
const channel = { id: 'c', type: 'GROUP', members: names.map((_, index) => `p${index}`) } as ActiveChannel;
const editor = (index: number) => (
  <ChatEditor
    ref={editor => {
      if (editor) page.editors[index] = editor;
    }}
    placeholder="Message"
    channel={channel}
    onSend={() => page.sent.push(page.editors[index]?.getPieces() ?? [])}
    onFiles={files => page.editors[index]?.insert({ type: 'picture', source: `data:${files[0]?.type},` })}
  />
);
createRoot(document.body).render(
  <StrictMode>
    <Surroundings>
      <div style={{ height: 300, marginTop: 200 }}>{editor(0)}</div>
      <div style={{ height: 100 }}>{editor(1)}</div>
    </Surroundings>
  </StrictMode>,
);
