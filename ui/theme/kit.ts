import { theme as kit, type ThemeConfig } from 'antd';
import type { AppTheme } from '../../shared/records';
import { themeColors } from './colors';

type Algorithm = typeof kit.darkAlgorithm;

/**
 * The widget library dims the colours it is given in dark themes. Ours are already chosen for a dark background, so
 * they are kept.
 */
const keepGiven: Algorithm = (given, derived = kit.defaultAlgorithm(given)) => ({
  ...derived,
  colorPrimary: given.colorPrimary,
  colorLink: given.colorLink,
  colorError: given.colorError,
});

/** Font size in pixels, also in large controls. */
const WORDS = 14;

/** The widget library's controls in a theme's colours. */
export function kitTheme(theme: AppTheme): ThemeConfig {
  const color = themeColors[theme];
  const box = { colorBorder: color['--line-control'] };
  const field = { ...box, activeBorderColor: color['--text-accent'] };
  const chosen = { itemSelectedColor: color['--text-accent'], itemHoverColor: color['--text-accent'] };
  return {
    algorithm: [theme === 'dark' ? kit.darkAlgorithm : kit.defaultAlgorithm, keepGiven],
    cssVar: { key: 'app' },
    hashed: false,
    zeroRuntime: true, // the styles are a file: made when a widget is first drawn, they would hold up the first view
    token: {
      colorPrimary: color['--Th01'],
      colorInfo: color['--Th01'],
      colorLink: color['--text-accent'],
      colorLinkHover: color['--text-accent'],
      colorError: color['--text-danger'],
      // The focus ring, as in base.css.
      colorPrimaryBorder: color['--text-accent'],
      lineWidthFocus: 2,
      colorBgBase: color['--ground'],
      colorBgContainer: color['--ground'],
      colorBgElevated: color['--ground-float'],
      colorBgLayout: color['--ground-field'],
      colorBgSpotlight: color['--tip-fill'],
      colorBgMask: color['--shade'],
      colorText: color['--text-strong'],
      colorTextSecondary: color['--text'],
      colorTextTertiary: color['--text-quiet'],
      colorTextDescription: color['--text-quiet'],
      colorTextPlaceholder: color['--text-quiet'],
      colorBorder: color['--line-strong'],
      colorBorderSecondary: color['--line'],
      colorBorderDisabled: color['--line'],
      colorSplit: color['--line'],
      controlItemBgHover: color['--hover'],
      controlItemBgActive: color['--selected'],
      boxShadow: color['--shadow-float'],
      boxShadowSecondary: color['--shadow-float'],
      borderRadius: 6,
      borderRadiusLG: 8,
      fontFamily: 'var(--font)',
      fontSize: WORDS,
      motionDurationFast: 'var(--move)',
      motionDurationMid: 'var(--move)',
      motionDurationSlow: 'var(--move)',
    },
    components: {
      Button: {
        colorPrimary: color['--accent-fill'],
        colorPrimaryHover: color['--accent-fill-hover'],
        colorPrimaryActive: color['--accent-fill-hover'],
        textHoverBg: color['--hover'],
        defaultBg: 'transparent',
        defaultHoverBg: 'transparent',
        defaultActiveBg: 'transparent',
        defaultHoverColor: color['--text-accent'],
        defaultActiveColor: color['--text-accent'],
        primaryShadow: 'none',
        defaultShadow: 'none',
        dangerShadow: 'none',
        dangerColor: color['--ground'],
        colorErrorHover: color['--text-danger'],
        opacityLoading: 1, // the text has to stay readable
        contentFontSizeLG: WORDS,
      },
      Checkbox: box,
      Input: { ...field, inputFontSizeLG: WORDS },
      DatePicker: field,
      Select: { ...field, optionSelectedBg: color['--selected'] },
      // The chosen one is lighter than the others in every theme.
      Segmented: { itemSelectedBg: color[theme === 'dark' ? '--ground-bar-selected' : '--ground'], fontSizeLG: WORDS },
      Tabs: chosen,
      Menu: chosen,
    },
  };
}
