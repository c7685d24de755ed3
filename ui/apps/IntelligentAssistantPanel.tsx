import type { WindowView } from '../services/windowManager';
import { StandIn } from '../widgets/StandIn';

export const IntelligentAssistantPanel: WindowView<'intelligentAssistant'> = () => <StandIn>The assistant</StandIn>;
