/** Whether an address asks for a page without the tool bar. True for invalid addresses. */
export function hidesToolBar(url: string) {
  if (!URL.canParse(url)) return true;
  return ['false', '0'].includes(new URL(url).searchParams.get('isHaveAPPNavbar') ?? '');
}
