import type { Size } from '../../../desktop/types';
import {
  type AppTheme,
  type Platform,
  reuseWindowTypes,
  type WindowConfig,
  type WindowType,
} from '../../../shared/records';

export type CloseAction = 'hideWindow' | 'close' | 'notify';

/** The options of one type from `windowConfig.yml`, for the running system. */
export interface WindowTypeConfig extends WindowConfig {
  /** The second value is a level that keeps the window above all others. */
  alwaysOnTop?: [isOnTop: boolean, level?: string];
  events?: { close?: CloseAction };
}
export type WindowTypeConfigs = Partial<Record<WindowType, WindowTypeConfig>>;

type Systems = Partial<Record<Platform, WindowTypeConfig>>;
type Entry = WindowTypeConfig & { platform?: Systems; webPreferences?: Record<string, unknown> };

/** Combines each type's options with the defaults and those for the running system. */
export function mergeWindowConfig(document: Record<string, Entry | undefined>, system: Platform): WindowTypeConfigs {
  const { defaults, ...types } = document;
  const { platform: systems, webPreferences: switches, ...common } = defaults ?? {};
  const merge = ({ platform: ownSystems, webPreferences: ownSwitches, ...own }: Entry) => ({
    ...own,
    ...common,
    webPreferences: {
      ...ownSwitches,
      // What is on by default can't be switched off by a type.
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

/** The size of a video whose thumbnail has none. */
const UNKNOWN_VIDEO = { width: 960, height: 540 };

/**
 * The largest size with the video's proportions that is neither larger than the video nor than nine tenths of the
 * screen's work area.
 */
function videoSize(props: Record<string, unknown>, workArea: Size): Size {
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

/** The size of a video window with its title bar, and half of it as the minimum. */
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

/** What the options of a new window depend on, besides its type. */
export interface Surroundings {
  system: Platform;
  workArea: Size;
  theme: AppTheme;
  /** The size that the user last gave the main window. */
  mainSize?: Size;
}

/** The options of a new window. It is created hidden, and shown by whoever asked for it. */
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
  /** Not larger than the work area, so that the window's buttons can be reached. */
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
      return options; // covers a whole monitor, with the desktop's panels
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
