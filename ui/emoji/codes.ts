/** The emojis in the picker's order: the name used in texts, and the key of its picture and title. */
const emojis = [
  ['微笑', 'weixiao'],
  ['撇嘴', 'piezui'],
  ['色', 'se'],
  ['得意', 'deyi'],
  ['流泪', 'liulei'],
  ['害羞', 'haixiu'],
  ['瞌睡', 'keshui'],
  ['发怒', 'fanu'],
  ['惊恐', 'jingkong'],
  ['调皮', 'tiaopi'],
  ['呲牙', 'ciya'],
  ['略尴尬', 'lveganga'],
  ['偷笑', 'touxiao'],
  ['了然于胸', 'liaoranyuxiong'],
  ['奋斗', 'fendou'],
  ['疑问', 'yiwen'],
  ['晕', 'yun'],
  ['再见', 'zaijian'],
  ['抠鼻', 'koubi'],
  ['鼓掌', 'guzhang'],
  ['坏笑', 'huaixiao'],
  ['鄙视', 'bishi'],
  ['笑哭', 'xiaoku'],
  ['嘿哈', 'heiha'],
  ['捂脸', 'wulian'],
  ['斜眼笑', 'xieyanxiao'],
  ['机智', 'jizhi'],
  ['咖啡', 'kafei'],
  ['吃饭', 'chifan'],
  ['抱抱', 'baobao'],
  ['玫瑰', 'meigui'],
  ['玫瑰凋谢', 'meiguidiaoxie'],
  ['爱心', 'aixin'],
  ['蛋糕', 'dangao'],
  ['月亮', 'yueliang'],
  ['太阳', 'taiyang'],
  ['庆祝', 'qingzhu'],
  ['欢庆', 'huanqing'],
  ['礼物', 'liwu'],
  ['面包', 'mianbao'],
  ['强', 'qiang'],
  ['NO', 'no'],
  ['OK', 'ok'],
  ['666', 'liuliuliu'],
  ['爱你', 'aini'],
  ['拍手', 'paishou'],
  ['拳头', 'quantou'],
  ['握手', 'woshou'],
  ['耶', 'ye'],
] as const;

export type EmojiKey = (typeof emojis)[number][1];

/** A map, since an object would list the name "666" first. */
export const emojiNameMap: ReadonlyMap<string, EmojiKey> = new Map(emojis);

const files = import.meta.glob<string>('./pictures/*.svg', { eager: true, query: '?url', import: 'default' });

export const emojiImages = Object.fromEntries(emojis.map(([, key]) => [key, files[`./pictures/${key}.svg`]])) as Record<
  EmojiKey,
  string
>;

/** Finds the codes of a text, such as "[微笑]": for `matchAll`, `replace` and `split`, which always begin at its start. */
export const emojiCodePattern = new RegExp(`(\\[(?:${emojis.map(([name]) => name).join('|')})\\])`, 'g');
