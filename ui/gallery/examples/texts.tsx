import type { HighlightOptions } from '../../emoji';
import { HighlightText } from '../../widgets/HighlightText';

const lines: [text: string, options: HighlightOptions][] = [
  ['Project plan, the plan for 2027: PLAN (draft)', { keyword: 'plan' }],
  ['Project plan, the plan for 2027: PLAN (draft)', { keyword: 'plan', onlyFirst: false }],
  ['张伟 Zhang Wei（销售部）', { keyword: '张 wei', keywordSeparator: ' ' }],
  ['周五一起吃饭吗？[吃饭][庆祝] <b>(6pm)</b>', { keyword: '(', renderEmoji: true }],
];

export const HighlightTexts = () => (
  <div>
    {lines.map(([text, options]) => (
      <div key={JSON.stringify([text, options])}>
        <HighlightText text={text} {...options} />
      </div>
    ))}
  </div>
);
