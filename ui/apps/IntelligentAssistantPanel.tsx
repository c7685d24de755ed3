import { useEffect, useRef, useState } from 'react';
import { desktop } from '../../desktop/page';
import type { Message, WindowInputs } from '../../shared/records';
import { logger } from '../services/logger';
import { ChannelService, nameMentions } from '../services/messages';
import { ContactsService } from '../services/people';
import { getRoute } from '../services/session';
import { Toast } from '../services/toast';
import type { WindowView } from '../services/windowManager';
import { useAppDispatch, useAppState } from '../store';
import { closeAssistant } from '../store/chat/assistant';
import { type TextLookup, useText } from '../texts';
import { CloseButton } from '../widgets/CloseButton';
import { useOwnText } from './texts';
import { WebNavigationView } from './view/WebNavigationView';
import './IntelligentAssistantPanel.css';

/** The members of a conversation in the form that the assistant's page expects. */
async function findUsers(channelId: string) {
  const members = (await ChannelService.getChannelById(channelId))?.members ?? [];
  if (!members.length) return {};
  const people = await ContactsService.findByIds(...members);
  const heads = `${getRoute().tilo?.base_url}/img/userhead`;
  return people.map(({ id, email, mobile, pinyin, name_global, name, has_head }) => ({
    ...{ id, email, mobile, pinyin, nameGlobal: name_global, realName: name },
    head: has_head ? `${heads}/${id}` : null,
  }));
}

async function relay({ channel, display, content }: Message, text: TextLookup) {
  const users = await findUsers(channel); // the message may mention them by id
  const { text: originalContent, mentions } = content;
  const message = { displayContent: display ?? nameMentions(content, text), originalContent, mentions };
  const data = JSON.stringify({ message, users });
  desktop.tell('tellAssistant', { data });
}

/** Passes on messages to the assistant's page, as soon as it listens. */
function useRelay() {
  const text = useText();
  const message = useAppState(({ chat }) => chat.assistantQuestion);
  const [registrations, setRegistrations] = useState(0);
  useEffect(() => desktop.on('followMessages', () => setRegistrations(count => count + 1)), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another language is no other question
  useEffect(() => {
    if (registrations && message)
      relay(message, text).catch(error => logger.warn('a message for the assistant', error));
  }, [registrations, message]);
}

interface IntelligentAssistantPanelProps {
  /** `url` is the address of the assistant's page, unless the enterprise has its own. */
  input: WindowInputs['intelligentAssistant'];
  isWindow?: boolean;
}

/** The assistant's page as a panel beside the conversations. */
export function IntelligentAssistantPanel({ input: { url }, isWindow = false }: IntelligentAssistantPanelProps) {
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const address = useAppState(({ chat }) => chat.configInfo?.WebAssistantAddress) || url;
  useRelay();
  useEffect(() => {
    const asked = navigator.permissions.query({ name: 'microphone' as PermissionName });
    void asked.then(({ state }) => state === 'denied' && Toast.showTextWithKey('noMicrophoneAccess'));
  }, []);
  const panel = useRef<HTMLElement>(null);
  /** Whoever has written something there is asked, and stays with it or lets it go. */
  async function close() {
    const page = panel.current?.querySelector('iframe');
    if (page && (await desktop.call('leaveViews', { id: page.id })) === false) return page.focus();
    return dispatch(closeAssistant());
  }
  const title = ownText('assistant');
  return (
    <aside ref={panel} className="assistant" aria-label={title}>
      <header className="page-head" data-title-strip={isWindow || undefined}>
        <h2>{title}</h2>
        {!isWindow && <CloseButton onClick={() => void close()} />}
      </header>
      <WebNavigationView isAssistant mayRecord key={address} src={address} title={title} from="app" />
    </aside>
  );
}

/** The assistant's page as a window beside the main window. */
export const IntelligentAssistantWindow: WindowView<'intelligentAssistant'> = ({ input }) => (
  <IntelligentAssistantPanel input={input} isWindow />
);
