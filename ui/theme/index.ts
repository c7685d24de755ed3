import { useSyncExternalStore } from 'react';
import type { AppTheme } from '../../shared/records';
import 'antd/dist/antd.css';
import './base.css';
import './parts.css';
import { constants, type ThemeVariable, themeColors } from './colors';

export { restCaret } from './caret';
export { type ThemeVariable, themeColors } from './colors';
export { kitTheme } from './kit';

const root = document.documentElement;

const rule = (selector: string, values: object) =>
  `${selector} { ${Object.entries(values)
    .map(([name, value]) => `${name}: ${value};`)
    .join(' ')} }`;

const styleSheet = () =>
  [
    rule(':root', { ...constants, ...themeColors.light }),
    rule(':root[data-theme="green"]', themeColors.green),
    rule(':root[data-theme="dark"]', { 'color-scheme': 'dark', ...themeColors.dark }),
  ].join('\n');

/**
 * Sets the colours of the whole page. Has to be called before the first screen is drawn, and again whenever the theme
 * changes.
 */
export function applyTheme(theme: AppTheme) {
  if (!document.getElementById('theme')) {
    const style = document.createElement('style');
    style.id = 'theme';
    style.textContent = styleSheet();
    document.head.prepend(style);
  }
  root.dataset.theme = theme;
}

/** The current value of a style variable, for code that can't use `var(…)`; empty if there is none. */
export function getCssVariable(name?: ThemeVariable | (string & {})): string {
  return name ? getComputedStyle(root).getPropertyValue(name).trim() : '';
}

function onThemeChange(run: () => void) {
  const observer = new MutationObserver(run);
  observer.observe(root, { attributeFilter: ['data-theme'] });
  return () => observer.disconnect();
}

/** The page's theme, for components that have to be drawn again when it changes. */
export function useAppTheme(): AppTheme {
  const name = useSyncExternalStore(onThemeChange, () => root.dataset.theme ?? '');
  return Object.hasOwn(themeColors, name) ? (name as AppTheme) : 'light';
}
