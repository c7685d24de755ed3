import type { WindowView } from '../services/windowManager';
import { StandIn } from '../widgets/StandIn';

export const ChatHistoryWindow: WindowView<'chatHistory'> = () => <StandIn>The history of a conversation</StandIn>;
