import { alerts, type Notice } from './notices';

const SHOWN_MS = { info: 2000, warning: 3000, error: 4000, success: 4000 };

interface AlertOptions {
  position?: Notice['position'];
  /** Milliseconds; "none" leaves the alert until it is closed or replaced. */
  timeout?: number | 'none';
}

/** Keeps at most one of its own alerts on the screen. */
export class AlertManager {
  #ids: string[] = [];

  alert(
    message: string,
    type: keyof typeof SHOWN_MS = 'info',
    { position, timeout = SHOWN_MS[type] }: AlertOptions = {},
  ) {
    this.closeAllAlert();
    this.#ids.push(alerts.show({ text: message, kind: type, position }, timeout === 'none' ? undefined : timeout));
  }

  closeAllAlert() {
    alerts.hide(...this.#ids);
    this.#ids = [];
  }
}

export const alertManager = new AlertManager();
