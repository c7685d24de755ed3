import { readFileSync } from 'node:fs';
import { parse } from 'postcss';
import type { Plugin } from 'vite';

/** Widgets appear and go by these, whichever they are. */
const MOTIONS = ['fade', 'motion', 'move', 'slide', 'zoom'];
/** Variables of the pages from which the library's own build has taken its styles. */
const LEFT_OVER = /^\.(css-var-_|data-ant-)/;

/**
 * The widget library's ready-made styles, without those of widgets that no page has: with all of them each window would
 * hold a megabyte. A widget's classes begin with the name that its code asks `getPrefixCls` for.
 */
export const kitStyles = (): Plugin => ({
  name: 'kit-styles',
  apply: 'build',
  generateBundle(_, bundle) {
    const files = Object.values(bundle);
    const modules = files.flatMap(file => (file.type === 'chunk' ? Object.entries(file.modules) : []));
    const widgets = modules.filter(([id, { renderedLength }]) => renderedLength && id.includes('/antd/es/'));
    const names = new Set(MOTIONS);
    for (const [id] of widgets)
      for (const [, name = ''] of readFileSync(id.replace(/\?.*/, ''), 'utf8').matchAll(/getPrefixCls\('([\w-]+)'/g))
        names.add(name);
    const isUsed = (name: string) =>
      name.split('-').some((_, index, parts) => names.has(parts.slice(0, index + 1).join('-')));

    for (const file of files) {
      if (file.type !== 'asset' || !file.fileName.endsWith('.css')) continue;
      const styles = parse(String(file.source));
      styles.walkRules(rule => {
        const kept = rule.selectors.filter(
          selector =>
            !LEFT_OVER.test(selector) &&
            Array.from(selector.matchAll(/\.ant-([\w-]+)/g)).every(([, name = '']) => isUsed(name)),
        );
        if (kept.length) rule.selectors = kept;
        else rule.remove();
      });
      file.source = styles.toString();
    }
  },
});
