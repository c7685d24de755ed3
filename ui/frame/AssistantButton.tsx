import { useAppDispatch, useAppState } from '../store';
import { openAssistant } from '../store/chat/assistant';
import { useText } from '../texts';
import { BarButton } from './BarButton';
import '../widgets/NavTabPicture.css';

const picture = (
  <svg className="nav-tab-picture" viewBox="0 0 24 24" aria-hidden="true">
    <path d="M10.5 4c.9 4.3 2.7 6.1 7 7-4.3.9-6.1 2.7-7 7-.9-4.3-2.7-6.1-7-7 4.3-.9 6.1-2.7 7-7z" />
    <path d="M18.5 14.5c.4 1.9 1.1 2.6 3 3-1.9.4-2.6 1.1-3 3-.4-1.9-1.1-2.6-3-3 1.9-.4 2.6-1.1 3-3z" />
  </svg>
);

/** Opens the assistant if the enterprise has one. It looks like a tab and stands above the tabs. */
export function AssistantButton() {
  const text = useText();
  const dispatch = useAppDispatch();
  const hasAssistant = useAppState(({ chat }) => Boolean(chat.configInfo?.EnableAiAgent));
  if (!hasAssistant) return null;
  return (
    <div className="assistant-tab">
      <BarButton label={text('aiAssistant')} picture={picture} onClick={() => void dispatch(openAssistant())} />
    </div>
  );
}
