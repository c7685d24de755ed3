import { StandIn } from '../widgets/StandIn';

export const ApplicationCenterContainer = () => <StandIn>The app center</StandIn>;
