import type { WindowView } from '../services/windowManager';
import { StandIn } from '../widgets/StandIn';

export const ComplexMessageWindow: WindowView<'complexMessageWindow'> = () => <StandIn>A merged forward</StandIn>;
