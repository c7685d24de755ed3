import { useAppDispatch, useAppState } from '../store';
import { showAiAgentAction } from '../store/chat/aiAgent';
import { useText } from '../texts';
import '../widgets/NavTabPicture.css';

/** Opens the assistant, where the enterprise has one. It looks like a tab, and stands above them. */
export function AssistantButton({ isWide }: { isWide: boolean }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const hasAssistant = useAppState(({ chat }) => Boolean(chat.configInfo?.EnableAiAgent));
  if (!hasAssistant) return null;
  const title = text('ai_assistant');
  return (
    <div className={`nav-tabs assistant-tab ${isWide ? 'nav-tabs-wide' : ''}`}>
      <button type="button" className="nav-tab" onClick={() => void dispatch(showAiAgentAction())}>
        <svg className="nav-tab-picture" viewBox="0 0 24 24" aria-hidden="true">
          <path d="M10.5 4c.9 4.3 2.7 6.1 7 7-4.3.9-6.1 2.7-7 7-.9-4.3-2.7-6.1-7-7 4.3-.9 6.1-2.7 7-7z" />
          <path d="M18.5 14.5c.4 1.9 1.1 2.6 3 3-1.9.4-2.6 1.1-3 3-.4-1.9-1.1-2.6-3-3 1.9-.4 2.6-1.1 3-3z" />
        </svg>
        <span className="nav-tab-title">{title}</span>
      </button>
    </div>
  );
}
