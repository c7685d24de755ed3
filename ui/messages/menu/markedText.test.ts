import { afterEach, expect, test } from 'vitest';
import { markedIn } from './markedText';

document.body.innerHTML = `<p>before</p><section><div>Hi <span>@Ann</span>, <img alt="[OK]">great</div><div>see you</div></section><p>after</p>`;
const body = document.querySelector('section');
const textIn = (selector: string, at = 0) => document.querySelector(selector)?.childNodes[at] as Node;

afterEach(() => getSelection()?.removeAllRanges());

test.each<[string, start: [Node, number], end: [Node, number], string]>([
  ['within a line', [textIn('span'), 1], [textIn('section div', 4), 5], 'Ann, [OK]great'],
  ['over two lines', [textIn('section div', 4), 0], [textIn('section div + div'), 3], 'great\nsee'],
  ['beyond the message', [textIn('p'), 0], [textIn('section div'), 2], 'Hi'],
  ['elsewhere', [textIn('section + p'), 0], [textIn('section + p'), 3], ''],
])('%s', (_, [from, start], [to, end], text) => {
  getSelection()?.setBaseAndExtent(from, start, to, end);
  expect(markedIn(body)).toBe(text);
});
