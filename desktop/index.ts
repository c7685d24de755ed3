export { startDesktop } from './browser/desktop';
export { relaunch, takeSingleStart } from './start';
