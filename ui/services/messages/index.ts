export { onPushes, type Push } from './pushes';
