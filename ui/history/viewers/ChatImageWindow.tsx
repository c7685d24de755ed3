import type { WindowView } from '../../services/windowManager';
import { StandIn } from '../../widgets/StandIn';

export const ChatImageWindow: WindowView<'image'> = () => <StandIn>The pictures of a conversation</StandIn>;
