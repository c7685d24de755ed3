import { DOMSerializer, type Fragment, type Node, type NodeSpec, Schema, Slice } from 'prosemirror-model';
import { drawable } from '../../../desktop/page';
import type { Piece } from '../../../shared/records';
import { type EmojiKey, emojiImages, emojiNameMap } from '../../emoji';
import { storedText } from '../../texts';

// Otherwise the caret needs two keys to pass them.
const chip: NodeSpec = { group: 'inline', inline: true, selectable: false };

/**
 * The pictures that were shown in the editor, by the keys that name them in what is copied. Only these may be
 * pasted: a copied web page could name any file on this machine. Nor does another program learn where they lie.
 */
const drawnPictures = new Map<string, string>();
function keyOf(source: string) {
  for (const [key, drawn] of drawnPictures) if (drawn === source) return key;
  const key = crypto.randomUUID();
  drawnPictures.set(key, source);
  return key;
}

/**
 * The editor's content: lines with text, emojis, mentions and pictures. `parseDOM` decides what is taken from pasted
 * HTML.
 */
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
      // An input field, because the browser treats it as one thing. The text of a span would count as a part of the
      // word beside it, which confuses input methods.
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
      toDOM: ({ attrs: { source } }) => ['img', { src: drawable(source), 'data-picture': keyOf(source), alt: '' }],
      parseDOM: [
        {
          tag: 'img[data-picture]',
          getAttrs: ({ dataset: { picture = '' } }) => {
            const source = drawnPictures.get(picture);
            return source !== undefined && { source };
          },
        },
      ],
    },
  },
});

/** For other programs, a mention is copied as text instead of an input field, and a picture without its address. */
export const clipboardSerializer = new DOMSerializer(
  {
    ...DOMSerializer.nodesFromSchema(schema),
    mention: ({ attrs: { id, name } }) => ['span', { 'data-mention': id }, `@${name}`],
    picture: ({ attrs: { source } }) => ['img', { 'data-picture': keyOf(source), alt: '' }],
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

/** Pieces to insert within a line: the first and the last line join the text around them. */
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
