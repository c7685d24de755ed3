/**
 * Has the browser offer each PDF that a page embeds. In a sandbox it leaves its place empty, but where it expects another
 * page it shows a button that leads to the file. Runs in the page as text: nothing outside of it exists there.
 */
export function offerHostedPdfs() {
  const offer = (element: HTMLEmbedElement | HTMLObjectElement) => {
    const address = element instanceof HTMLEmbedElement ? element.src : element.data;
    const isPdf = element.type
      ? /^application\/pdf/i.test(element.type)
      : /^(data:application\/pdf|[^?#]*\.pdf([?#]|$))/i.test(address);
    if (isPdf) element.type = 'text/html';
  };
  const look = (records: MutationRecord[]) => {
    for (const { addedNodes } of records)
      for (const node of addedNodes) {
        if (!(node instanceof Element)) continue;
        if (node.matches('embed, object')) offer(node as HTMLEmbedElement);
        node.querySelectorAll<HTMLEmbedElement>('embed, object').forEach(offer);
      }
  };
  new MutationObserver(look).observe(document, { subtree: true, childList: true });
}
