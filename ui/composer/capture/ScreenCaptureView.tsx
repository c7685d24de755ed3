import type { WindowView } from '../../services/windowManager';
import { StandIn } from '../../widgets/StandIn';

export const ScreenCaptureView: WindowView<'screenCapture'> = () => <StandIn>A screenshot</StandIn>;
