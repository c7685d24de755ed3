/**
 * Finds out where picked, dropped and pasted files lie before the page's own listeners run, so that those can ask at
 * once. Runs in the page before its first script, as text: nothing outside of it exists there.
 */
export function followFiles(lookUp: (file: File) => Promise<string>) {
  const paths = new WeakMap<File, string>();
  const known = new WeakSet<Event>();
  let arriving: Promise<void> | undefined;

  /**
   * A copy of the event with its files, to be dispatched later: the browser empties the original's list after its
   * listeners have run.
   */
  const repeat = (event: Event, files: File[]) => {
    if (event.type === 'change') return new Event('change', { bubbles: true });
    const data = new DataTransfer();
    const source = event instanceof DragEvent ? event.dataTransfer : (event as ClipboardEvent).clipboardData;
    for (const type of source?.types ?? []) if (type !== 'Files') data.setData(type, source?.getData(type) ?? '');
    for (const file of files) data.items.add(file);
    const options = { bubbles: true, cancelable: true, composed: true };
    if (!(event instanceof DragEvent)) return new ClipboardEvent('paste', { ...options, clipboardData: data });
    const { clientX, clientY, screenX, screenY, ctrlKey, shiftKey, altKey } = event;
    const place = { clientX, clientY, screenX, screenY, ctrlKey, shiftKey, altKey };
    return new DragEvent('drop', { ...options, ...place, dataTransfer: data });
  };

  const ask = (event: Event) => {
    if (known.has(event)) return;
    const source =
      event instanceof DragEvent
        ? event.dataTransfer
        : event instanceof ClipboardEvent
          ? event.clipboardData
          : (event.target as HTMLInputElement);
    const files = [...(source?.files ?? [])].filter(file => !paths.has(file));
    const target = event.composedPath()[0];
    if (!files.length || !target) return;
    const again = repeat(event, files);
    known.add(again);
    event.stopImmediatePropagation();
    event.preventDefault();
    const found = Promise.all(files.map(async file => paths.set(file, await lookUp(file).catch(() => ''))));
    const held = found.then(() => {
      if (arriving === held) arriving = undefined;
      const isLeft = target.dispatchEvent(again);
      // The copy doesn't insert text by itself. Text and a picture come together when cells of a spreadsheet are
      // pasted.
      const text = again instanceof ClipboardEvent ? again.clipboardData?.getData('text') : undefined;
      if (isLeft && text) document.execCommand('insertText', false, text);
    });
    arriving = held;
  };
  for (const type of ['change', 'drop', 'paste']) addEventListener(type, ask, true);

  return { pathOf: (file: File) => paths.get(file) || null, arriving: () => arriving };
}
