import type { WindowView } from '../services/windowManager';
import { StandIn } from '../widgets/StandIn';

export const CheckUpdateWindow: WindowView<'checkupdate'> = () => <StandIn>An update</StandIn>;
