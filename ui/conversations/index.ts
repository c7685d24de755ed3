export { Master } from './Master';
