export { startDesktop } from './browser/desktop';
export { leaveErrorBox } from './services/programs';
export { relaunch, takeSingleStart } from './start';
