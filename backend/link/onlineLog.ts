import type { DesktopWindow } from '../../desktop/types';

/** Hands a finding to the main window, which sends it to the statistics server. */
export function tellOnlineLog(
  window: DesktopWindow | undefined,
  tag: string,
  information: Record<string, unknown>,
  at = new Date(),
) {
  const errorInfo = { ...information, currentTime: at.getTime(), currentDate: at };
  window?.tell('online_logger', { errorUrl: tag, errorInfo });
}
