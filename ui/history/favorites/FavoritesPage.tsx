import { StandIn } from '../../widgets/StandIn';

export const FavoritesPage = () => <StandIn>The favorites</StandIn>;
