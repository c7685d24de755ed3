import { DOMSerializer, type Fragment, type Node, type NodeSpec, Schema, Slice } from 'prosemirror-model';
import { drawable } from '../../../desktop/page';
import type { Piece } from '../../../shared/records';
import { type EmojiKey, emojiImages, emojiNameMap } from '../../emoji';
import { storedText } from '../../texts';

const chip: NodeSpec = { group: 'inline', inline: true, selectable: false }; // selectable ones take the caret two keys to pass

/** What was drawn here may come back from the clipboard; a copied web page can't name other files of this machine. */
const drawnPictures = new Set<string>();

/** Lines of text and chips. What pasted markup may bring is what `parseDOM` lets through, and nothing else. */
const schema = new Schema({
  nodes: {
    doc: { content: 'line+' },
    line: { content: 'inline*', toDOM: () => ['p', { dir: 'auto' }, 0], parseDOM: [{ tag: 'p' }] },
    text: { group: 'inline' },
    emoji: {
      ...chip,
      attrs: { name: { validate: 'string' } },
      toDOM: ({ attrs: { name } }) => {
        const key = emojiNameMap.get(name) as EmojiKey;
        const label = `[${storedText(`emoji_${key}`)}]`;
        return ['img', { src: emojiImages[key], alt: `[${name}]`, 'aria-label': label, class: 'emoji emoji-card' }];
      },
      parseDOM: [
        {
          tag: 'img.emoji',
          getAttrs: image => {
            const name = image.getAttribute('alt')?.slice(1, -1) ?? '';
            return emojiNameMap.has(name) && { name };
          },
        },
      ],
    },
    mention: {
      ...chip,
      attrs: { id: { validate: 'string' }, name: { validate: 'string' } },
      // To the browser an input is one thing, while a span's text belongs to the word beside it and confuses input methods.
      toDOM: ({ attrs: { name } }) => {
        const value = `@${name}`;
        return ['input', { value, readonly: '', tabindex: '-1', role: 'img', 'aria-label': value }];
      },
      parseDOM: [
        {
          tag: 'span[data-mention]',
          getAttrs: span => ({ id: span.dataset.mention, name: span.textContent.slice(1) }),
        },
      ],
    },
    picture: {
      ...chip,
      attrs: { source: { validate: 'string' } },
      toDOM: ({ attrs: { source } }) => {
        drawnPictures.add(source);
        return ['img', { src: drawable(source), 'data-picture': source, alt: '' }];
      },
      parseDOM: [
        {
          tag: 'img[data-picture]',
          getAttrs: ({ dataset: { picture = '' } }) => drawnPictures.has(picture) && { source: picture },
        },
      ],
    },
  },
});

/** Other programs get a mention as text, not as a field of a form. */
export const clipboardSerializer = new DOMSerializer(
  {
    ...DOMSerializer.nodesFromSchema(schema),
    mention: ({ attrs: { id, name } }) => ['span', { 'data-mention': id }, `@${name}`],
  },
  {},
);

export function documentOf(pieces: readonly Piece[]) {
  const lines: Node[][] = [[]];
  for (const piece of pieces) {
    if (piece.type === 'text') {
      for (const [index, text] of piece.text.split('\n').entries()) {
        if (index) lines.push([]);
        if (text) lines.at(-1)?.push(schema.text(text));
      }
    } else {
      const { type, ...attrs } = piece;
      lines.at(-1)?.push(schema.node(type, attrs));
    }
  }
  return schema.node(
    'doc',
    null,
    lines.map(line => schema.node('line', null, line)),
  );
}

/** Pieces to be put within a line: the first and the last line join what stands around them. */
export const sliceOf = (pieces: readonly Piece[]) => new Slice(documentOf(pieces).content, 1, 1);

export function piecesIn(content: Fragment) {
  const pieces: Piece[] = [];
  const addText = (text: string) => {
    const last = pieces.at(-1);
    if (last?.type === 'text') last.text += text;
    else pieces.push({ type: 'text', text });
  };
  const lines = content.firstChild?.isInline ? [schema.node('line', null, content)] : content.content;
  for (const [index, line] of lines.entries()) {
    if (index) addText('\n');
    for (const node of line.children) {
      if (node.isText) addText(node.text ?? '');
      else pieces.push({ type: node.type.name, ...node.attrs } as Piece);
    }
  }
  return pieces;
}
