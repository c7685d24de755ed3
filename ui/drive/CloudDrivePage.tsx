import { StandIn } from '../widgets/StandIn';

export const CloudDrivePage = () => <StandIn>The drive</StandIn>;
