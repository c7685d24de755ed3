import type { WindowView } from '../../services/windowManager';
import { StandIn } from '../../widgets/StandIn';

export const ImagePreviewWindow: WindowView<'previewImage'> = () => <StandIn>A picture</StandIn>;
