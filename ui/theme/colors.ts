import type { AppTheme } from '../../shared/records';

/**
 * Every colour of the pages, as style variables. `text…` colours are words on any `ground…`, `hover`, `selected` or
 * `bubble…`; the short names are those of the drawn icons and marks, too faint for words from Ic06 and Te10 on.
 */
const light = {
  // The accent colour of marks, ticks and lines. Words in that colour use `text-accent`, buttons behind words
  // `accent-fill`.
  '--Th01': '#2a87ff',
  '--accent-fill': '#1b6fe0',
  '--accent-fill-hover': '#1764cc',
  '--text-on-fill': '#ffffff',

  '--text-strong': '#1a1a1a',
  '--text': '#4d4d4d',
  '--text-quiet': '#62676f',
  '--text-accent': '#1463c4',
  '--text-danger': '#c42d1d',
  '--text-success': '#14753d',
  '--text-warning': '#8f5a00',

  '--ground': '#ffffff',
  '--ground-list': '#f5f7fa',
  '--ground-float': '#ffffff',
  '--ground-field': '#f1f2f5',
  '--ground-bar': '#d5e2f2',
  '--ground-bar-selected': '#ffffff',
  '--text-on-bar-selected': '#1463c4',
  '--hover': '#edf2f9',
  '--selected': '#dceafd',
  '--bubble': '#f0f2f6',
  '--bubble-own': '#d9e9ff',
  '--line': '#e4e8ee',
  '--line-strong': '#c9cfd8',
  '--line-control': '#838b96', // around checkboxes and text fields
  '--shade': '#0f172a73', // behind a dialog
  '--shadow-float': '0 6px 24px #1f2d4329',

  '--danger-fill': '#d03025', // unread counts
  '--tip-fill': '#262b36',
  '--online': '#1fa85a',

  // Icons, the strongest first, then those for certain places.
  '--Ic03': '#1a1a1a',
  '--Ic04': '#4d4d4d',
  '--Ic05': '#666',
  '--Ic06': '#878f99', // the magnifier in a search field
  '--Ic07': '#999', // arrows of rows and selects
  '--Ic08': '#2a87ff', // selected
  '--Ic09': '#bfbfbf', // disabled; spinners
  '--Ic10': '#b4b9bf', // small crosses that clear or remove
  '--Ic11': '#5a5f66', // on the navigation bar
  '--Te01': '#2a87ff', // marks beside accent words
  '--Te10': '#999', // marks beside quiet words
  '--Te11': '#bfbfbf', // disabled words
  '--Te12': '#1a1a1a14', // the watermark
};

export type ThemeVariable = keyof typeof light;
type Colors = Record<ThemeVariable, string>;

const green: Colors = {
  ...light,
  '--Th01': '#09b35e',
  '--accent-fill': '#078045',
  '--accent-fill-hover': '#06703b',
  '--text-accent': '#06703b',
  '--ground-list': '#f5f8f6',
  '--ground-bar': '#0f6e4a',
  '--ground-bar-selected': '#0a5537',
  '--text-on-bar-selected': '#5fe0a0',
  '--hover': '#ecf4f0',
  '--selected': '#d8f3e4',
  '--bubble-own': '#d3f2e1',
  '--Ic08': '#09b35e',
  '--Ic11': '#fff',
  '--Te01': '#09b35e',
};

const dark: Colors = {
  '--Th01': '#2a87ff',
  '--accent-fill': '#1b6fe0',
  '--accent-fill-hover': '#1764cc',
  '--text-on-fill': '#ffffff',

  '--text-strong': '#e6e6e6',
  '--text': '#bfbfbf',
  '--text-quiet': '#a4aab6',
  '--text-accent': '#74b3ff',
  '--text-danger': '#ff8a80',
  '--text-success': '#5fd39a',
  '--text-warning': '#f0b04f',

  '--ground': '#12161f',
  '--ground-list': '#171c27',
  '--ground-float': '#1d2330',
  '--ground-field': '#232936',
  '--ground-bar': '#232733',
  '--ground-bar-selected': '#363c4b',
  '--text-on-bar-selected': '#74b3ff',
  '--hover': '#2a3140',
  '--selected': '#20385a',
  '--bubble': '#252b38',
  '--bubble-own': '#1f3d66',
  '--line': '#2a303d',
  '--line-strong': '#454c5b',
  '--line-control': '#6a7282',
  '--shade': '#05070c99',
  '--shadow-float': '0 6px 24px #00000080',

  '--danger-fill': '#d03025',
  '--tip-fill': '#3a4152',
  '--online': '#2fbf6e',

  '--Ic03': '#e6e6e6',
  '--Ic04': '#bfbfbf',
  '--Ic05': '#999',
  '--Ic06': '#5a5d66',
  '--Ic07': '#666',
  '--Ic08': '#2a87ff',
  '--Ic09': '#666',
  '--Ic10': '#4f5159',
  '--Ic11': '#a4a8b3',
  '--Te01': '#4798ff',
  '--Te10': '#666',
  '--Te11': '#4d4d4d',
  '--Te12': '#ffffff14',
};

export const themeColors: Record<AppTheme, Colors> = { light, green, dark };

/** Values that are the same in every theme. */
export const constants = {
  '--Se09': 'var(--line)', // the rule under a window's tabs
  '--focus': 'var(--text-accent)', // the focus ring; on the navigation bar it is Ic11
  '--radius-control': '6px',
  '--radius-card': '8px',
  '--font':
    'var(--signs,) system-ui, -apple-system, "Segoe UI", "PingFang SC", "Microsoft YaHei", "Noto Sans CJK SC", sans-serif',

  // The pictures of files, by kind.
  '--file-text': '#5f7896',
  '--file-word': '#2b6fd0',
  '--file-excel': '#1b8a54',
  '--file-slides': '#d2562b',
  '--file-pdf': '#cf3b3b',
  '--file-picture': '#1d8fb0',
  '--file-video': '#7659cf',
  '--file-audio': '#c24a93',
  '--file-archive': '#a8761b',
  '--file-program': '#4c5566',
  '--file-folder': '#f0b648',
  '--file-unknown': '#8a94a3',

  '--burn': '#f55549', // messages that are deleted once they are read
  '--mention': '#3dbcfd',
  '--mention-selected': '#3dbcfd80',
  '--progress-ring': '#2f3337',
  '--ground-viewer': '#262626', // around pictures and videos
  '--ground-video': '#000',

  // The tools that cut out and mark a screenshot.
  '--capture-shade': '#00000080',
  '--capture-label': '#2b2b2bcc',
  '--capture-tool': '#24abe9',
  '--capture-frame': '#67bade',
  '--capture-mark': '#ff0000',
  '--capture-text-frame': '#aaafaf',
};
