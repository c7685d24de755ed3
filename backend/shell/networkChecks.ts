import { execFile } from 'node:child_process';
import { isIP } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import type { DesktopWindow } from '../../desktop/types';
import { openHttp } from '../http';
import { describe, log } from '../log';

/** The result of three pings to a host, with the program's raw output. */
export interface Ping {
  error?: Error & { code?: unknown };
  stdout: Buffer;
  stderr: Buffer;
}
export type PingHost = (host: string) => Promise<Ping>;

/** Whether a text may be passed to ping: one that begins with "-" would be taken for an option. */
const isHost = (text: string) => isIP(text) !== 0 || /^[a-z0-9_]([a-z0-9_.-]*[a-z0-9_])?\.?$/i.test(text);

const NOTHING = Buffer.alloc(0);

export const pingHost: PingHost = host =>
  new Promise(resolve => {
    if (!isHost(host)) return resolve({ error: new Error(`not a host: ${host}`), stdout: NOTHING, stderr: NOTHING });
    const count = process.platform === 'win32' ? '-n' : '-c';
    execFile('ping', [count, '3', host], { encoding: 'buffer' }, (error, stdout, stderr) =>
      resolve({ error: error ?? undefined, stdout, stderr }),
    );
  });

/** Chinese Windows writes GBK. */
const decode = (output: Buffer) => new TextDecoder(process.platform === 'win32' ? 'gbk' : 'utf-8').decode(output);

/** The host of a web address. Other texts are taken for a host. */
export const domainURI = (url: string) =>
  /^https?:/.test(url) && URL.canParse(url) ? new URL(url).hostname.replace(/^\[|\]$/g, '') : url;

/**
 * Starting a program stops this one for 5 to 10 ms, and the first pings are wanted just when people wait for their list:
 * they can wait.
 */
const REST_MS = 2000;

/** Logs whether a failing server and a well-known host answer to a ping. */
export class PingLog {
  /** By host. Whoever asks about the same host meanwhile gets the same answer. */
  readonly #running = new Map<string, Promise<Record<string, string>>>();

  constructor(
    readonly reachabilityHost: string,
    readonly ping: PingHost = pingHost,
    private readonly restMs = REST_MS,
  ) {}

  /** Returns at once. The results go to the log and, through the window, to the statistics server. */
  pingNet(url: string, window: DesktopWindow | undefined, tag: string) {
    if (window) void this.#report(domainURI(url), window, tag);
    if (this.reachabilityHost) void this.#report(this.reachabilityHost, window, tag);
  }

  async #ping(host: string) {
    await sleep(this.restMs);
    const { error, ...outputs } = await this.ping(host);
    const [stdout, stderr] = [decode(outputs.stdout), decode(outputs.stderr)];
    this.saveLocalLogger(host, error, stdout, stderr);
    return { error: error ? error.message : '', stdout, stderr };
  }

  async #report(host: string, window: DesktopWindow | undefined, tag: string) {
    const running = this.#running.get(host) ?? this.#ping(host).finally(() => this.#running.delete(host));
    this.#running.set(host, running);
    window?.tell('onlineLog', { errorUrl: `ping-net-${tag} | ${host}`, errorInfo: await running });
  }

  saveLocalLogger(host: string, error: Error | undefined, stdout: string, stderr: string) {
    const lines = [host, error ? describe(error) : '', stdout, stderr].join('\n');
    if (error) log.error(`the network has a problem\n${lines}`);
    else log.info(`the network is good\n${lines}`);
  }
}

const ANSWER_MS = 15_000;
const answersHttp = (url: string) =>
  openHttp(url, {}, ANSWER_MS).then(
    answer => Boolean(answer.destroy()),
    () => false,
  );

/** Finds out whether there is a network at all. */
export class NetworkCheck {
  constructor(
    readonly reachabilityHost: string,
    readonly ping: PingHost = pingHost,
  ) {}

  pingNet = (url: string) => this.ping(domainURI(url));

  async isUrlAccessible(url: string) {
    const { error, stdout, stderr } = await this.pingNet(url);
    // Ping isn't installed, which says nothing about the network.
    if (error?.code === 'ENOENT') return true;
    // Windows reports success although every reply says that the host can't be reached.
    const isUnreachable = new TextDecoder('gbk').decode(stdout).includes('无法访问目标主机');
    if (!error && !stderr.length && !isUnreachable) return true;
    log.error(`${url} does not answer a ping`, decode(stderr) || error?.message);
    return false;
  }

  /** Pings the well-known host. Where pings are blocked, the passport server may still answer by HTTP. */
  async isNetworkAvailable(passportUrl?: string) {
    const isAvailable =
      (await this.isUrlAccessible(this.reachabilityHost)) ||
      (!!passportUrl && ((await this.isUrlAccessible(passportUrl)) || (await answersHttp(passportUrl))));
    log.warn(`the network is ${isAvailable ? '' : 'not '}available`);
    return isAvailable;
  }
}
