/** A request to a server, as a page hands it to the back end. */
export interface HttpRequest {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  headers?: Record<string, string>;
  /** Sent as it stands, with a GET too. */
  body?: string;
  /** How long the reply may take to begin. */
  firstByteTimeoutMs?: number;
  /** How long the whole request may take. */
  timeoutMs?: number;
  /** Renews this access token. Each is renewed once: whichever windows ask for it, all get that one reply. */
  renews?: string;
}

/** Why no reply came: "unknownHost" is told from "timeout", since the screens say different things. */
export type HttpFailure = 'unknownHost' | 'refused' | 'timeout' | 'interrupted' | 'badAddress';

/** The server's reply, whatever its status, or the cause that there is none. */
export type HttpReply =
  | { status: number; headers: Record<string, string>; body: string; failure?: undefined }
  | { status: 0; failure: HttpFailure; message: string };
