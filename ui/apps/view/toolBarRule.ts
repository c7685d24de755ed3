/** Whether an address asks for no tool bar; one that can't be read gets none. */
export function hidesToolBar(url: string) {
  if (!URL.canParse(url)) return true;
  return ['false', '0'].includes(new URL(url).searchParams.get('isHaveAPPNavbar') ?? '');
}
