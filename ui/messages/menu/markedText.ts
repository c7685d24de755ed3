/** What a part of a message says: emojis by their codes, and each line on its own. */
const wordsOf = (node: Node): string =>
  node instanceof HTMLImageElement
    ? node.alt
    : node instanceof Text
      ? node.data
      : [...node.childNodes]
          .map(child => `${child.nodeName === 'DIV' && child.previousSibling ? '\n' : ''}${wordsOf(child)}`)
          .join('');

/** The text that is marked inside an element, without what is marked around it. */
export function markedIn(element: Element | null) {
  const selection = getSelection();
  if (!element || !selection?.rangeCount || selection.isCollapsed) return '';
  const marked = selection.getRangeAt(0);
  if (!marked.intersectsNode(element)) return '';
  const inside = document.createRange();
  inside.selectNodeContents(element);
  if (marked.compareBoundaryPoints(Range.START_TO_START, inside) > 0)
    inside.setStart(marked.startContainer, marked.startOffset);
  if (marked.compareBoundaryPoints(Range.END_TO_END, inside) < 0) inside.setEnd(marked.endContainer, marked.endOffset);
  return wordsOf(inside.cloneContents());
}
