import type { WindowView } from '../../services/windowManager';
import { StandIn } from '../../widgets/StandIn';

export const VideoPlayerWindow: WindowView<'videoPlayer'> = () => <StandIn>A video</StandIn>;
