export { launchDesktop, startDesktop } from './browser/desktop';
export { relaunch, takeSingleStart } from './start';
