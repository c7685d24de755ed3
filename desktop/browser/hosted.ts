import { hostedEnd, names } from '../page/end';
import type { HostedPage } from '../types';
import type { Session } from './devTools';

/** A frame of another site in one of our windows: a target and a process of its own. */
export class HostedFrame implements HostedPage {
  constructor(
    private readonly session: Session,
    wantsWindow: (url: string, from: HostedPage) => void,
  ) {
    session.on('Runtime.bindingCalled', ({ payload }) => wantsWindow(payload, this));
    void session.send('Runtime.enable');
    void session.send('Page.enable');
    void session.send('Runtime.addBinding', { name: names.binding });
    // The frame's first document may be there already, and waits for us.
    void session.send('Page.addScriptToEvaluateOnNewDocument', { source: hostedEnd, runImmediately: true });
  }

  async evaluate(expression: string): Promise<unknown> {
    const { result, exceptionDetails } = await this.session.send('Runtime.evaluate', {
      expression,
      userGesture: true,
      awaitPromise: true,
      returnByValue: true,
    });
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  }
  load(url: string) {
    void this.evaluate(`void (location.href = ${JSON.stringify(url)})`).catch(() => {});
  }
}
