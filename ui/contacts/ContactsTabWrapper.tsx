import { StandIn } from '../widgets/StandIn';

export const ContactsTabWrapper = () => <StandIn>The contacts</StandIn>;
