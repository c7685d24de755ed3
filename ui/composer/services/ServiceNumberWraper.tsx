import { StandIn } from '../../widgets/StandIn';

/** Stands in place of the messages while the entry of the service accounts is open. */
export const ServiceNumberWraper = () => <StandIn>The service accounts</StandIn>;
