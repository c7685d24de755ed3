export { StandIn as default } from './StandIn';
