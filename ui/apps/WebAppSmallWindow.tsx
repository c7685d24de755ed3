import type { WindowView } from '../services/windowManager';
import { StandIn } from '../widgets/StandIn';

export const WebAppSmallWindow: WindowView<'webAppSmallWindow'> = () => <StandIn>A light app</StandIn>;
