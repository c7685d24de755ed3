import { StandIn } from '../widgets/StandIn';

export const AppSettingPage = () => <StandIn>The settings</StandIn>;
