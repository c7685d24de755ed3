export type * from './http';
export type * from './link';
export { socketConnectError } from './link';
export type * from './messages';
export { messageSendState } from './messages';
export type * from './session';
export type * from './settings';
export type * from './windows';
export { reuseWindowTypes, windowTypes } from './windows';
