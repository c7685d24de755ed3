import type { WindowView } from '../../services/windowManager';
import { StandIn } from '../../widgets/StandIn';

export const FavoriteChatMsgDetailWindow: WindowView<'favoriteChatMsgDetailWindow'> = () => (
  <StandIn>A favorite</StandIn>
);
