export * from './account';
export * from './apps';
export * from './cards';
export * from './chat';
export * from './common';
export * from './drive';
export type { IconProps } from './icon';
export * from './pictures';
