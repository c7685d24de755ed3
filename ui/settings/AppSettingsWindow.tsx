import type { WindowView } from '../services/windowManager';
import { StandIn } from '../widgets/StandIn';

export const AppSettingsWindow: WindowView<'appSettings'> = () => <StandIn>The settings</StandIn>;
