import { StandIn } from '../widgets/StandIn';

export const ChatTabView = () => <StandIn>The conversations</StandIn>;
