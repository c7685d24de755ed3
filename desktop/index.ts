export { startDesktop } from './browser/desktop';
export { leaveErrorBox } from './services/programs';
export { end, relaunch, takeSingleStart } from './start';
