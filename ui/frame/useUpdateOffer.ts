import { useEffect } from 'react';
import { desktop } from '../../desktop/page';
import { openDialog, openDialogs } from '../services/dialogs';
import { logger } from '../services/logger';
import { getMyLocalTenantConfig } from '../services/session';
import { UpgradeManager } from '../services/upgradeManager';
import { pause } from '../services/utils/waiting';

/** Who has put an update off hears nothing of it for a day. */
const REST_MS = 24 * 3600_000;
/** Whoever types goes on typing: the dialog would take their next words. */
const HANDS_REST_MS = 3000;

/**
 * Offers a newer version when this enterprise has one: at the start, and whenever the user comes back to the window. None is
 * given while it changes.
 */
export function useUpdateOffer(enterprise?: string | number) {
  useEffect(() => {
    if (!enterprise) return undefined;
    let [lastKey, isChecking, isOver] = [0, false, false];
    const press = () => void (lastKey = Date.now());
    const isOffered = () => openDialogs.get().some(({ name }) => name === 'update');

    async function check() {
      const { modalLastShowTime = 0, refusedVersion } = getMyLocalTenantConfig();
      if (isChecking || isOffered() || Date.now() - modalLastShowTime < REST_MS) return;
      isChecking = true;
      try {
        const language = desktop.facts.locale.startsWith('zh') ? 'zh-CN' : 'en-US';
        const reply = await UpgradeManager.checkVersion(language);
        while (Date.now() - lastKey < HANDS_REST_MS) await pause(500);
        // A server that goes on announcing what is installed, or didn't start here, would ask for ever.
        const known = [desktop.facts.version, refusedVersion];
        const isNews = reply && reply.statusCode > 0 && !known.includes(reply.latestVersion);
        if (isNews && !isOver) void openDialog('update', {});
      } catch (error) {
        logger.warn('checkVersion', error); // the next look is at hand
      }
      isChecking = false;
    }

    addEventListener('keydown', press, true);
    void check();
    const stopListening = desktop.on('main-win-back', () => void check());
    return () => {
      isOver = true;
      removeEventListener('keydown', press, true);
      stopListening();
    };
  }, [enterprise]);
}
