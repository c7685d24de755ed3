import type { Protocol, Session } from './devTools';
import { ORIGIN, type Reply } from './origin';

export type OwnRequest = {
  path: string;
  method: string;
  range?: string;
  body: string;
  /** The frame that asked; a window's top frame has the id of its target. */
  frameId: string;
};

const entries = (headers: Record<string, string>) => Object.entries(headers).map(([name, value]) => ({ name, value }));

/** Answers all that pages ask of our own origin, and keeps our windows on it. */
export function interceptRequests(
  browser: Session,
  answerOwn: (request: OwnRequest) => Promise<Reply>,
  /** True when the frame is one of our windows': it stays where it is. */
  isKept: (frameId: string, url: string) => boolean,
) {
  const answer = async ({ requestId, request, frameId }: Protocol.Fetch.requestPausedPayload) => {
    const body = Buffer.concat((request.postDataEntries ?? []).map(({ bytes = '' }) => Buffer.from(bytes, 'base64')));
    const reply = await answerOwn({
      path: new URL(request.url).pathname,
      method: request.method,
      range: request.headers.Range ?? request.headers.range,
      body: body.toString(),
      frameId,
    });
    await browser.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: reply.status,
      responseHeaders: entries(reply.headers),
      body: Buffer.from(reply.body ?? '').toString('base64'),
    });
  };
  browser.on('Fetch.requestPaused', paused => {
    const { requestId, request, frameId, resourceType } = paused;
    if (request.url.startsWith(`${ORIGIN}/`))
      answer(paused).catch(() => browser.send('Fetch.failRequest', { requestId, errorReason: 'Failed' }));
    else if (resourceType === 'Document' && isKept(frameId, request.url))
      void browser.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    else void browser.send('Fetch.continueRequest', { requestId });
  });
  void browser.send('Fetch.enable', {
    patterns: [{ urlPattern: `${ORIGIN}/*` }, { urlPattern: '*', resourceType: 'Document' }],
  });
}
