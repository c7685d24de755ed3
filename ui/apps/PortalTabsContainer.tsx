import { StandIn } from '../widgets/StandIn';

export const PortalTabsContainer = () => <StandIn>A portal</StandIn>;
