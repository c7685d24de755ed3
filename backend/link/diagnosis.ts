import type { DesktopWindow } from '../../desktop/types';
import { findAddress } from '../http';
import type { LinkPartners } from './partners';
import type { SocketConfig } from './registration';

const LONGEST_PONG_GAP_MS = 30_000;

/** Hands a finding to the main window, which sends it to the statistics server. */
export function tellOnlineLog(
  window: DesktopWindow | undefined,
  tag: string,
  information: Record<string, unknown>,
  at = new Date(),
) {
  const errorInfo = { ...information, currentTime: at.getTime(), currentDate: at };
  window?.tell('onlineLog', { errorUrl: tag, errorInfo });
}

/** What the diagnosis needs to know of a link. */
interface Examined {
  readonly config: Pick<SocketConfig, 'socketServer' | 'passportUrl'>;
  readonly isOpen: boolean;
  /** Sent along with each online log. */
  readonly logged: Record<string, unknown>;
}

/** Tells the user whether there is a network, and the statistics server how a link is doing. */
export class Diagnosis {
  isNetworkAvailable?: boolean;
  #isNetChecking = false;
  #pingPongLastTime?: number;

  constructor(
    private readonly link: Examined,
    private readonly partners: Pick<LinkPartners, 'mainWindow' | 'pingLog' | 'networkCheck'>,
  ) {}

  async checkClientNetworkAvailable() {
    if (this.#isNetChecking) return;
    this.#isNetChecking = true;
    const { link, partners } = this;
    const isNetworkAvailable = link.isOpen || (await partners.networkCheck.isNetworkAvailable(link.config.passportUrl));
    this.#isNetChecking = false;
    this.isNetworkAvailable = isNetworkAvailable;
    partners.mainWindow()?.tell('networkChecked', { isNetworkAvailable });
  }
  /** The server has sent something, so there is a network. */
  heard() {
    if (!this.isNetworkAvailable) void this.checkClientNetworkAvailable();
  }

  reportPongGap(tag: string) {
    const now = performance.now();
    const timeDifference = Math.round(now - (this.#pingPongLastTime ?? now));
    if (timeDifference > LONGEST_PONG_GAP_MS) this.sendOnlineLogger(tag, { timeDifference });
  }
  pong() {
    this.reportPongGap('socket/_onPong');
    this.#pingPongLastTime = performance.now();
    this.heard();
  }

  sendOnlineLogger(tag: string, information: Record<string, unknown> = {}) {
    const { config, logged } = this.link;
    const { mainWindow, pingLog } = this.partners;
    const now = new Date();
    void findAddress(new URL(config.socketServer).hostname).then(({ err, address }) => {
      const found = { err, address: err ? `客户端${address}` : address };
      tellOnlineLog(mainWindow(), tag, { ...information, ...logged, ...found }, now);
    });
    pingLog.pingNet(config.socketServer, mainWindow(), tag);
  }
}
