import type { Size } from '../../../desktop/types';
import {
  type AppTheme,
  type Platform,
  reuseWindowTypes,
  type WindowConfig,
  type WindowType,
} from '../../../shared/records';

export type CloseAction = 'hideWindow' | 'close' | 'notify';

/** One type's entry of `windowConfig.yml`, merged for the running system. */
export interface WindowTypeConfig extends WindowConfig {
  /** With a level in second place the window stays above all others. */
  alwaysOnTop?: [isOnTop: boolean, level?: string];
  events?: { close?: CloseAction };
}
export type WindowTypeConfigs = Partial<Record<WindowType, WindowTypeConfig>>;

type Systems = Partial<Record<Platform, WindowTypeConfig>>;
type Entry = WindowTypeConfig & { platform?: Systems; webPreferences?: Record<string, unknown> };

/** Lays the defaults and the running system's options over each type's own. */
export function mergeWindowConfig(document: Record<string, Entry | undefined>, system: Platform): WindowTypeConfigs {
  const { defaults, ...types } = document;
  const { platform: systems, webPreferences: switches, ...common } = defaults ?? {};
  const merge = ({ platform: ownSystems, webPreferences: ownSwitches, ...own }: Entry) => ({
    ...own,
    ...common,
    webPreferences: {
      ...ownSwitches,
      // A type can't switch off what the defaults switch on.
      ...Object.fromEntries(
        Object.entries(switches ?? {}).map(([name, value]) => [name, ownSwitches?.[name] || value]),
      ),
    },
    ...systems?.[system],
    ...ownSystems?.[system],
  });
  const merged: WindowTypeConfigs = Object.fromEntries(
    Object.entries(types).map(([type, entry]) => [type, merge(entry ?? {})]),
  );
  if (system === 'linux')
    for (const type of reuseWindowTypes) if (merged[type]) merged[type].events = { close: 'hideWindow' };
  return merged;
}

export const themeBackground: Record<AppTheme, string> = { light: '#ffffff', dark: '#12161f', green: '#ffffff' };

/** A video without a thumbnail's size is taken to have this one. */
const UNKNOWN_VIDEO = { width: 960, height: 540 };

/** The largest size with the video's proportions that fits both it and nine tenths of the work area. */
export function videoSize(props: Record<string, unknown>, workArea: Size): Size {
  const { thumbnail } = (props.content ?? {}) as { thumbnail?: Partial<Size> };
  const given = { width: Math.ceil(Number(thumbnail?.width)), height: Math.ceil(Number(thumbnail?.height)) };
  const video = given.width > 0 && given.height > 0 ? given : UNKNOWN_VIDEO;
  const width = Math.min(video.width, workArea.width * 0.9 || 540);
  const height = (width * video.height) / video.width;
  const maxHeight = workArea.height * 0.9 || 960;
  return height > maxHeight
    ? { width: (maxHeight * video.width) / video.height, height: maxHeight }
    : { width, height };
}

/** A video window's size, the title above the picture included; it can be made half as large. */
export function videoWindowSize(props: Record<string, unknown>, workArea: Size, system: Platform) {
  const { width, height } = videoSize(props, workArea);
  const titleHeight = system === 'darwin' ? 40 : 25;
  return {
    width: Math.ceil(width),
    height: Math.ceil(height) + titleHeight,
    minWidth: Math.ceil(width / 2),
    minHeight: Math.ceil(height / 2) + titleHeight,
  };
}

/** What the options of a new window depend on beside its type. */
export interface Surroundings {
  system: Platform;
  workArea: Size;
  theme: AppTheme;
  /** How large the user last made the main window. */
  mainSize?: Size;
}

/** The options of one new window. It is created hidden; who asked for it shows it. */
export function newWindowOptions(
  type: WindowType,
  config: WindowTypeConfig,
  props: Record<string, unknown>,
  conf: WindowConfig | null | undefined,
  { system, workArea, theme, mainSize }: Surroundings,
): WindowTypeConfig {
  const options: WindowTypeConfig = { ...config, ...conf, show: false };
  if (type !== 'screenCapture') options.backgroundColor = themeBackground[theme];
  if (config.alwaysOnTop?.[1]) return { ...options, width: Number(props.width), height: Number(props.height) };
  /** No larger than the screen has room for: the window's own buttons must stay in reach. */
  const within = (length: unknown, configured: number | undefined, room: number) => {
    const wanted = Math.ceil(Number(length)) || configured;
    return wanted && Math.min(wanted, room);
  };
  const sized = (width?: unknown, height?: unknown) => ({
    ...options,
    width: within(width, options.width, workArea.width),
    height: within(height, options.height, workArea.height),
    minWidth: within(undefined, options.minWidth, workArea.width),
    minHeight: within(undefined, options.minHeight, workArea.height),
  });
  switch (type) {
    case 'screenCapture':
      return options; // a whole monitor, panels included
    case 'main':
      return sized(mainSize?.width, mainSize?.height);
    case 'image':
    case 'previewImage':
      return sized(props.windowWidth, props.windowHeight);
    case 'videoPlayer':
      return { ...options, ...videoWindowSize(props, workArea, system), backgroundColor: '#262626' };
    default:
      return sized();
  }
}
