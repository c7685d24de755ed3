export { startDesktop } from './browser/desktop';
