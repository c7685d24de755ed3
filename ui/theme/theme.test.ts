/*
 * Holds the three palettes to minimum contrasts, checks that the widget library hands the chosen
 * colours back, and follows a theme change from the root element to style variables and a React
 * hook. The palette tests only compute. The last two tests share the document, whose style sheet
 * is inserted by the first `applyTheme` and then stays.
 */
import { renderHook, waitFor } from '@testing-library/react';
import { theme as kit } from 'antd';
import { describe, expect, test } from 'vitest';
import { applyTheme, getCssVariable, kitTheme, type ThemeVariable, themeColors, useAppTheme } from '.';

/** The contrast of two opaque colours, from 1 to 21, as WCAG reckons it. */
function contrast(...pair: [string, string]) {
  const [darker = 0, lighter = 0] = pair
    .map(color => {
      // Doubles each digit of a short colour, so `#666` becomes `#666666` and the slices at 1, 3
      // and 5 fit both forms.
      const digits = color.length === 4 ? color.replace(/[^#]/g, '$&$&') : color;
      const [red = 0, green = 0, blue = 0] = [1, 3, 5]
        .map(at => Number.parseInt(digits.slice(at, at + 2), 16) / 255)
        .map(part => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4));
      return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
    })
    .sort((a, b) => a - b);
  return (lighter + 0.05) / (darker + 0.05);
}

const named = (pattern: RegExp) =>
  (Object.keys(themeColors.light) as ThemeVariable[]).filter(name => pattern.test(name));
const grounds = named(/^--(ground(?!-bar)|hover|selected|bubble)/);

describe.each(['light', 'green', 'dark'] as const)('the %s theme', theme => {
  const color = themeColors[theme];

  test('has readable words everywhere, and fields that one sees', () => {
    const pairs = [
      ...named(/^--text(?!-on-)/).flatMap(text => grounds.map(ground => [text, ground] as const)),
      ...named(/^--(accent|danger|tip)-fill/).map(fill => ['--text-on-fill', fill] as const),
      ...named(/^--ground-bar/).map(ground => ['--Ic11', ground] as const),
      ['--text-on-bar-selected', '--ground-bar-selected'] as const,
    ];
    const unreadable = pairs.filter(([text, ground]) => contrast(color[text], color[ground]) < 4.5);
    const boxed = ['--ground', '--ground-list', '--ground-float', '--ground-field'] as const;
    expect(boxed.filter(ground => contrast(color['--line-control'], color[ground]) < 3)).toEqual([]);
    // 7 text colours on 8 grounds make 56 pairs; 4 fills, 2 bars and the selected bar's words
    // bring them to 63. If a pattern matched nothing after a renaming, the next check alone could
    // pass on an empty list.
    expect(pairs.length).toBeGreaterThan(60);
    expect(unreadable).toEqual([]);
  });

  test('reaches the kit unchanged', () => {
    // Runs the whole algorithm chain, in which `keepGiven` comes last and puts back the colours
    // that the dark algorithm changes.
    const token = kit.getDesignToken(kitTheme(theme));
    expect(token).toMatchObject({ colorPrimary: color['--Th01'], colorLink: color['--text-accent'] });
    const words = [
      token.colorText,
      token.colorTextDescription,
      token.colorLink,
      token.colorError,
      token.colorPrimaryBorder,
    ];
    expect(Math.min(...words.map(word => contrast(word, token.colorBgElevated)))).toBeGreaterThan(4.5);
  });
});

test('the theme that was applied last gives the variables their values', () => {
  applyTheme('green');
  expect(getCssVariable('--Ic11')).toBe('#fff');
  applyTheme('dark');
  expect(getCssVariable('--Ic11')).toBe('#a4a8b3');
  applyTheme('light');
  expect(getCssVariable('--Ic11')).toBe('#5a5f66');
  expect(getCssVariable('--Ic99')).toBe('');
});

test('what is drawn in the theme hears of a new one, and takes an unknown one for light', async () => {
  applyTheme('green');
  const { result } = renderHook(useAppTheme);
  expect(result.current).toBe('green');
  applyTheme('dark');
  // Mutation observers report only after the running code has ended, hence the waiting.
  await waitFor(() => expect(result.current).toBe('dark'));
  // Every object inherits this name, so a plain lookup would find it; `Object.hasOwn` doesn't.
  applyTheme('toString' as 'light');
  await waitFor(() => expect(result.current).toBe('light'));
});
