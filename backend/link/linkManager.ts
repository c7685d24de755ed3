import type { Desktop, DesktopWindow } from '../../desktop/types';
import type { ConversationContract, Handlers, LinkContract } from '../../shared/contract';
import type { DeploymentSettings, SignInPayload, SocketRequest } from '../../shared/records';
import { findAddress } from '../http';
import { type Access, isEntered, signatureFor } from './access';
import { Conversations } from './conversations';
import { tellOnlineLog } from './diagnosis';
import type { FileManager } from './fileManager';
import { watchMachine } from './machine';
import type { LinkPartners } from './partners';
import { findSignedInTarget, getQuickAuthFilter } from './quickAuth';
import type { SocketConfig } from './registration';
import { connectError } from './requests';
import { Socket, type Surroundings } from './socket';
import type { Transfers } from './transfers/transfers';

export interface LinkManagerPartners extends LinkPartners {
  desktop: Desktop;
  access: Access;
  files: FileManager;
  transfers: Transfers;
  settings: Pick<DeploymentSettings, 'articleHost' | 'publicTiloHost' | 'pages'>;
  /** Only these sites may act with the user's rights. */
  isOwnSite(address: string): Promise<boolean>;
}

/** What a signed-in user's session needs of servers: the chat link, and the token in what pages request. */
export class LinkManager {
  /** None before the first sign-in and while the enterprise changes. */
  socket?: Socket;
  #conversations?: Conversations;
  readonly #surroundings: Surroundings = { screenStatus: 'unlock', mainWindowStatus: 'focus' };

  constructor(private readonly partners: LinkManagerPartners) {
    const isLinked = (enterprise: string) => this.socket !== undefined && isEntered(partners.access)(enterprise);
    partners.desktop.answer<LinkContract>(this.#handlers, isLinked);
    partners.desktop.answer<ConversationContract>(this.#conversationHandlers, isLinked);
    this.#followThePower();
  }

  /** Runs at sign-in and at every change of enterprise. The link connects by itself. */
  init(payload: SignInPayload) {
    const { session, files, transfers } = this.partners;
    session.init(payload);
    transfers.open(files.openFolders(session));
    this.#conversations?.close();
    this.#conversations = new Conversations({
      ...this.partners,
      ask: async (...question) => {
        if (!this.socket) throw new Error('There is no link.');
        return this.socket.ask(...question);
      },
    });
    void this.#makeSocket()?.init();
    this.#signRequests();
    void this.setQuickAuthFilter();
  }

  /** Opens a new link, at which the server says again what was missed. While the screen is locked there is none. */
  renewLink() {
    if (this.#surroundings.screenStatus === 'unlock') this.socket?.reInitSocket();
  }

  /** Opens a new link, since the session has another token. */
  reconnectSocket() {
    this.#makeSocket()?.startAnew();
    this.sendOnlineLogger('appManager/reconnectSocket', { message: 'tokenRefreshed重连' });
  }

  /** Replaces the link by one with the session's present token and enterprise. */
  #makeSocket() {
    this.closeSocket();
    if (this.#conversations)
      this.socket = new Socket(this.getSocketConfig(), this.partners, this.#conversations, this.#surroundings);
    return this.socket;
  }

  /** Ends the link for good: nothing that the server still pushes arrives. */
  closeSocket() {
    this.socket?.close();
    this.socket = undefined;
  }

  mainWindowChanged(status: 'focus' | 'blur') {
    this.#surroundings.mainWindowStatus = status;
    if (status === 'blur') return;
    this.#turnScreen('unlock');
    this.socket?.checkStatusAndReConnect();
  }

  getSocketConfig(): SocketConfig {
    const { session, settings } = this.partners;
    return {
      token: session.token ?? '',
      did: session.did ?? '',
      userId: session.profile?.id ?? '',
      currentEnterprise: session.currentEnterprise,
      socketServer: session.socketServer ?? '',
      clientRegistryServer: session.clientRegistryServer ?? '',
      passportUrl: session.passportUrl || settings.pages.passportUrl,
    };
  }

  sendOnlineLogger(tag: string, information: Record<string, unknown>) {
    tellOnlineLog(this.partners.mainWindow(), tag, information);
  }

  /**
   * Adds the token and the present enterprise to our own pages' requests to the platform. Hosted pages ask for theirs.
   */
  #signRequests() {
    const { desktop, session, settings } = this.partners;
    const patterns = [
      `https://${settings.articleHost}/*/article/*`,
      `https://${settings.publicTiloHost}/*`,
      // Only files: a page that is led to another address of the chat server would act in the user's name there.
      `${session.chatUrl}/api/v1/channel/*/file/request?*`,
    ];
    desktop.web.setHeaderHook(patterns, ({ url, headers }) => {
      const names = Object.keys(headers).map(name => name.toLowerCase());
      const missing = Object.entries(signatureFor(session, url)).filter(([name]) => !names.includes(name));
      return Object.fromEntries(missing);
    });
  }

  /** When a hosted app sends its user to the passport to sign in, the signed-in user is sent back at once. */
  async setQuickAuthFilter() {
    const { desktop, session, isOwnSite } = this.partners;
    const { passportUrl = '' } = session;
    const filter = await getQuickAuthFilter(passportUrl);
    if (passportUrl !== session.passportUrl) return; // the enterprise has changed, and its own filter is on the way
    Object.assign(session, filter);
    desktop.web.setRedirectHook(filter.quickAuthFilters, url => findSignedInTarget(url, session, isOwnSite));
  }

  readonly #handlers: Handlers<LinkContract, DesktopWindow> = {
    tells: {
      reconnect: ({ isUserReconnect }) => {
        if (!this.socket) return;
        if (isUserReconnect) this.socket.userReconnect();
        else this.socket.reInitSocket();
        this.sendOnlineLogger('appManager/ws_reconnect', { message: isUserReconnect ? '点击重连' : '自动重连' });
      },
      checkNetwork: () => this.socket?.checkClientNetworkAvailable(),
      checkSetQuickAuthFilter: async () => {
        if (this.partners.session.quickAuthStatus === 'fail') await this.setQuickAuthFilter();
      },
    },
    calls: {
      queryChat: request => {
        this.#turnScreen('unlock');
        if (this.socket?.isOpen) return this.socket.request(request, true);
        if (this.socket?.socketStatus === 'disconnected') this.socket.reconnect();
        return connectError;
      },
      sendToChat: request => this.#send(request),
      linkState: () => {
        if (!this.socket) return { status: 'starting', socketError: 'none' }; // a new link is about to be opened
        return { status: this.socket.socketStatus, socketError: this.socket.socketError };
      },
      lookUpHost: ({ domainName }) => findAddress(domainName),
      clientId: () => ({ clientId: this.socket?.clientId ?? '' }),
      savePath: () => {
        const { defaultSavePath } = this.partners.files;
        return defaultSavePath ? { defaultSavePath } : undefined;
      },
    },
    callsNow: {},
  };

  readonly #conversationHandlers: Handlers<ConversationContract, DesktopWindow> = {
    tells: {},
    calls: {
      getAllChannelUnreadMsgs: () => this.#conversations?.refresh(),
      saveOfflineMsgs: () => this.#conversations?.finishCatchUp(),
    },
    callsNow: {},
  };

  #send(request: SocketRequest) {
    this.#turnScreen('unlock');
    const { socket } = this;
    const [, read] = /^\/channel\/(.+)\/message\/state\/unread$/.exec(request.action.path ?? '') ?? [];
    if (read) this.#conversations?.markRead(decodeURIComponent(read));
    if (socket?.isOpen) {
      const reply = socket.request(request, false);
      void this.#conversations?.takeBack(request, reply);
      return reply;
    }
    const failure = socket
      ? { message: 'linkManager.socket 连接断开', socketStatus: socket.socketStatus }
      : { message: 'linkManager.socket为null' };
    this.sendOnlineLogger('appManager/ws_send', { ...failure, ...connectError.action });
    if (socket?.socketStatus === 'disconnected' || socket?.socketStatus === 'unconnected') socket.reconnect();
    return connectError;
  }

  #followThePower() {
    const { desktop } = this.partners;
    const wake = () => {
      this.#reportPower('system_resume', { message: 'The system is going to sleep 从睡眠中恢复' });
      // A connection doesn't survive a sleep, but it would take half a minute to notice, and messages sent meanwhile
      // would be lost.
      this.renewLink();
    };
    desktop.on('resume', wake);
    watchMachine(wake, () => this.socket?.checkIsAlive());
    desktop.on('suspend', () => this.#reportPower('system_suspend', { message: 'The system is going to sleep 睡眠' }));
    for (const event of ['unlock', 'lock'] as const) desktop.on(event, () => this.#turnScreen(event));
  }

  /**
   * Closes the link while the screen is locked. Some desktops tell of a lock twice, and some never of its end: whoever
   * comes to the main window, opens a conversation or sends something has unlocked the screen.
   */
  #turnScreen(screenStatus: 'unlock' | 'lock') {
    if (screenStatus === this.#surroundings.screenStatus) return;
    this.#surroundings.screenStatus = screenStatus;
    const isLocked = screenStatus === 'lock';
    this.#reportPower(`${screenStatus}-screen`, { screenStatus: isLocked ? '锁屏' : '从锁屏中恢复' });
    if (!this.socket) return;
    if (isLocked) this.socket.close();
    else this.socket.reInitSocket();
  }

  #reportPower(tag: string, information: Record<string, unknown>) {
    this.sendOnlineLogger(tag, { socketStatus: this.socket?.socketStatus ?? '无状态', ...information });
  }
}
