import { useEffect } from 'react';
import { desktop } from '../../desktop/page';
import { openDialog, openDialogs } from '../services/dialogs';
import { logger } from '../services/logger';
import { getMyLocalTenantConfig } from '../services/session';
import { UpgradeManager } from '../services/upgradeManager';
import { isOlderThan } from '../services/utils/dates';
import { pause } from '../services/utils/waiting';

/** After the user has put an update off, it isn't offered again for a day. */
const REST_MS = 24 * 3600_000;
/** The dialog only opens when the user hasn't typed for this long. Otherwise it would take their next words. */
const HANDS_REST_MS = 3000;

/**
 * Offers a newer version when this enterprise has one: at the start, and whenever the user comes back to the window.
 * `enterprise` is missing while the user changes to another one; then nothing is offered.
 */
export function useUpdateOffer(enterprise?: string | number) {
  useEffect(() => {
    if (!enterprise) return undefined;
    let [lastKey, isChecking, isOver] = [Number.NEGATIVE_INFINITY, false, false];
    const press = () => void (lastKey = performance.now());
    const isOffered = () => openDialogs.get().some(({ name }) => name === 'update');

    async function check() {
      const { modalLastShowTime = 0 } = getMyLocalTenantConfig();
      const isComing = UpgradeManager.isWorking(); // the settings fetch it, too
      if (isChecking || isOffered() || isComing || !isOlderThan(REST_MS, modalLastShowTime)) return;
      isChecking = true;
      try {
        const language = desktop.facts.locale.startsWith('zh') ? 'zh-CN' : 'en-US';
        const reply = await UpgradeManager.checkVersion(language);
        while (performance.now() - lastKey < HANDS_REST_MS) await pause(500);
        if (reply && reply.statusCode > 0 && !isOver) void openDialog('update', {});
      } catch (error) {
        logger.warn('checkVersion', error); // it is checked again soon
      }
      isChecking = false;
    }

    addEventListener('keydown', press, true);
    void check();
    const stopListening = desktop.on('mainWindowBack', () => void check());
    return () => {
      isOver = true;
      removeEventListener('keydown', press, true);
      stopListening();
    };
  }, [enterprise]);
}
