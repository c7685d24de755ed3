import { describe, expect, test } from 'vitest';
import type { Size } from '../../../desktop/types';
import { type Platform, reuseWindowTypes, type WindowType, windowTypes } from '../../../shared/records';
import { readYamlMap } from '../configFiles';
import { mergeWindowConfig, newWindowOptions, videoWindowSize } from './windowConfig';

const configs = (system: Platform) => mergeWindowConfig(readYamlMap('config/windowConfig.yml'), system);

describe('merged options of the shipped types', () => {
  const cases: [WindowType, Platform, Record<string, unknown>][] = [
    ['main', 'darwin', { titleBarStyle: 'hidden', vibrancy: 'titlebar', fullscreenable: false, frame: false }],
    ['webAppSmallWindow', 'darwin', { titleBarStyle: 'hidden', vibrancy: 'content' }],
    ['webAppSmallWindow', 'win32', { titleBarStyle: 'hiddenInset', vibrancy: undefined }],
    ['screenCapture', 'darwin', { titleBarStyle: null, fullscreen: 'undefined', alwaysOnTop: [true, 'screen-saver'] }],
    ['screenCapture', 'linux', { fullscreen: undefined, alwaysOnTop: undefined }],
    ['image', 'linux', { shadow: undefined, events: { close: 'hideWindow' } }],
    ['image', 'win32', { shadow: true, events: { close: 'close' } }],
  ];
  test.each(cases)('%s on %s', (type, system, expected) => {
    const options = configs(system)[type];
    expect(Object.fromEntries(Object.keys(expected).map(name => [name, options?.[name]]))).toEqual(expected);
  });

  test.each(['darwin', 'win32', 'linux'] as const)('all types on %s', system => {
    const config = configs(system);
    expect(Object.keys(config)).toEqual(windowTypes);
    for (const options of Object.values(config))
      expect(options).toMatchObject({ frame: false, autoHideMenuBar: true, webPreferences: { webviewTag: true } });
  });
});

test.each<[string, Platform, number, number, number?, number?, object?]>([
  [
    'as wide as the screen allows',
    'win32',
    1920,
    1040,
    1920,
    1080,
    { width: 1664, height: 961, minWidth: 832, minHeight: 493 },
  ],
  ['upright', 'win32', 1920, 1040, 720, 1280, { width: 527, height: 961, minWidth: 264, minHeight: 493 }],
  ['small', 'win32', 1920, 1040, 640, 360, { width: 640, height: 385, minWidth: 320, minHeight: 205 }],
  ['on a Mac', 'darwin', 1440, 875, 1920, 1080, { width: 1296, height: 769, minWidth: 648, minHeight: 405 }],
  ['without a thumbnail', 'linux', 1920, 1040, undefined, undefined, { width: 960, height: 565 }],
])('a video window: %s', (_, system, areaWidth, areaHeight, width, height, expected) => {
  const props = { content: width ? { thumbnail: { width, height } } : {} };
  expect(videoWindowSize(props, { width: areaWidth, height: areaHeight }, system)).toMatchObject(expected ?? {});
});

test('a new window takes its size from its opener, from the user or from the file, as far as the screen allows', () => {
  const large = { width: 1920, height: 1040 };
  const small = { width: 1366, height: 728 };
  const create = (type: WindowType, props = {}, mainSize?: Size, workArea = large) =>
    newWindowOptions(
      type,
      configs('linux')[type] ?? {},
      props,
      { x: 7 },
      { system: 'linux', theme: 'dark', workArea, mainSize },
    );

  expect(create('main')).toMatchObject({ width: 1240, height: 800, x: 7, backgroundColor: '#12161f' });
  expect(create('main', {}, { width: 0, height: 0 })).toMatchObject({ width: 1240, height: 800 });
  expect(create('main', {}, { width: 1500, height: 900 })).toMatchObject({ width: 1500, height: 900 });
  expect(create('image', { windowWidth: 700.2, windowHeight: 500.5 })).toMatchObject({ width: 701, height: 501 });
  expect(create('main', {}, large, small)).toMatchObject(small);
  expect(create('webAppSmallWindow', {}, undefined, small)).toMatchObject({ width: 400, height: 728 });
  expect(create('chatHistory', {}, undefined, { width: 800, height: 560 })).toMatchObject({ minHeight: 560 });
  for (const type of reuseWindowTypes) expect(create(type).show).toBe(false);

  const monitor = { width: 1366, height: 768 };
  const capture = newWindowOptions('screenCapture', configs('linux').screenCapture ?? {}, {}, monitor, {
    ...{ system: 'linux', theme: 'dark', workArea: small },
  });
  expect(capture, 'panels are part of a screenshot').toMatchObject(monitor);
});
