import type { WindowView } from '../services/windowManager';
import { StandIn } from '../widgets/StandIn';

export const LinkViewWindow: WindowView<'linkview'> = () => <StandIn>A link</StandIn>;
