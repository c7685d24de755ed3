/** A request to a server, as a page hands it to the back end. */
export interface HttpRequest {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  headers?: Record<string, string>;
  /** Sent unchanged, also with a GET. */
  body?: string;
  /** How long to wait for the beginning of the reply. */
  firstByteTimeoutMs?: number;
  /** How long the whole request may take; null: as long as its server is there. */
  timeoutMs?: number | null;
  /**
   * The access token that this request renews. Each token is renewed only once: all windows that ask for it get the
   * same reply.
   */
  renews?: string;
}

/** Why no reply came. "unknownHost" and "timeout" are separate because the user is told different things. */
export type HttpFailure = 'unknownHost' | 'refused' | 'timeout' | 'interrupted' | 'badAddress';

/** The server's reply with any status, or the reason why there is none. */
export type HttpReply =
  | { status: number; headers: Record<string, string>; body: string; failure?: undefined }
  | { status: 0; failure: HttpFailure; message: string };
