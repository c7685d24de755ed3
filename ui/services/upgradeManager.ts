import { desktop } from '../../desktop/page';
import type { UpdateState, WholeContract } from '../../shared/contract';
import type { AppLocale } from '../../shared/records';
import { send } from './http/client';
import { RequestError } from './http/requests';
import { logger } from './logger';
import { tilo, type UpgradeCheckResult } from './session/endpoints';
import { getCurrentEnterprise, getToken } from './session/identity';
import { getRoute } from './session/route';

/** What this program is called by the version check, by processor, and its system's word in the feed's addresses. */
const builds = {
  darwin: { feed: 'mac', arm64: 'tessaly_pc_mac_arm64', other: 'tessaly_pc_mac' },
  linux: { feed: 'linux', arm64: 'tessaly_pc_linux_arm64', other: 'tessaly_pc_linux_x64' },
  win32: { feed: 'win', x64: 'tessaly_pc', other: 'tessaly_pc_x86' },
};

let stopListening = () => {};

/** Newer versions: asks the server, and drives the back end's updater. */
export const UpgradeManager = {
  currentVersion: desktop.facts.version,
  /** The newest version; null before the first check. */
  serverVersion: null as string | null,
  changelog: null as string | null,
  /** Above 0 there is a newer version. */
  upgradeType: 0,
  /** The updater's last state that this window heard of. */
  lastState: '' as UpdateState | '',
  /** Whether more states will follow, since the updater looks for a version or fetches it. */
  isWorking: () => /^(CHECKING|UPDATE_DOWNLOADING)/.test(UpgradeManager.lastState),

  /**
   * Nothing where the server doesn't say; fails where it can't be reached. It may keep announcing the version that is
   * installed, or one that didn't start here (`hasFailed`): neither counts as newer.
   */
  async checkVersion(
    language: AppLocale = 'zh-CN',
  ): Promise<(UpgradeCheckResult & { hasFailed: boolean }) | undefined> {
    if (!getRoute().tilo) {
      logger.warn('未获取到 baseUrl');
      return undefined;
    }
    const { platform, arch, version } = desktop.facts;
    const build: Record<string, string> = builds[platform];
    const isSignedIn = Boolean((await getToken().catch(() => null)) && getCurrentEnterprise());
    const question = { clientType: build[arch] ?? build.other, clientVersion: version };
    const reply = await send(tilo.version(isSignedIn ? 'member' : 'anybody', language, question));
    if (reply.failure) throw new RequestError(reply);
    if (!reply.answer) return undefined;

    const { changelog = null, latestVersion = version, upgradeUrl } = reply.answer;
    const hasFailed = ((await desktop.call('failedVersions')) ?? []).includes(latestVersion);
    const isUseless = hasFailed || reply.answer.latestVersion === version;
    const statusCode = isUseless ? 0 : reply.answer.statusCode;
    const isNewer = statusCode > 0;
    Object.assign(UpgradeManager, { upgradeType: statusCode, serverVersion: isNewer ? latestVersion : version });
    if (isNewer) {
      UpgradeManager.changelog = changelog;
      const base = upgradeUrl?.replace(/[^/]$/, '$&/');
      if (base) desktop.tell('setFeedURL', { url: `${base}${build.feed}_${arch}/` });
      else logger.warn('更新url为空，将返回-----------');
    }
    return { ...reply.answer, statusCode, hasFailed };
  },

  /** Hears the updater's states from now on, in place of whoever did before. */
  listen(run: (state: WholeContract['events']['updateState']) => void) {
    stopListening();
    stopListening = desktop.on('updateState', event => {
      UpgradeManager.lastState = event.state;
      run(event);
    });
    desktop.tell('updateState');
  },
  removeRegister: () => desktop.tell('stopUpdateState'),
  startDownload: () => desktop.tell('startDownload'),
  quitAndInstall: () => desktop.tell('quitAndInstall'),
  showUpgradeWindow: () => desktop.tell('showUpgradeWindow'),

  /** Early versions: 1 joins those who get them, 0 leaves. Answers whether that is done. */
  joinExperiencePlanRequest: async (flag: 0 | 1) => (await send(tilo.joinPlan(flag))).hasAgreed,
  /** `state` 1: the user gets early versions. */
  checkJoinExperiencePlanRequest: async () => (await send(tilo.plan())).answer,
};
