import { useState } from 'react';
import { desktop } from '../../desktop/page';
import type { Enterprise } from '../../shared/records';
import { openDialog } from '../services/dialogs';
import { logger } from '../services/logger';
import { AuthorizationManager, changeCurrentEnterprise, deviceManagement, signOut } from '../services/session';
import { LocalStoreManager } from '../services/stores/localStoreManager';
import { Toast } from '../services/toast';
import { closeSettings, useAppDispatch } from '../store';
import { closeAssistant } from '../store/chat/assistant';
import { type MessageKey, storedText } from '../texts';
import { storedOwnText } from './texts';

interface Refusal {
  title?: MessageKey;
  /** Text of the button that leads to the sign-in page. */
  leave: MessageKey;
  /** Whether the next sign-in begins with this enterprise instead of asking for one. */
  isRemembered?: boolean;
}

/** Why this machine can't be used for an enterprise, by the state that its server gives. */
const REFUSALS: Readonly<Record<number, Refusal>> = {
  0: { title: 'switchNeedsRegistration', leave: 'loginAgain', isRemembered: true },
  2: { title: 'switchDeviceDisabled', leave: 'logout' },
  3: { title: 'switchDeviceInReview', leave: 'logout' },
  4: { title: 'switchDeviceRejected', leave: 'registerAgain' },
  5: { title: 'switchDeviceRejected', leave: 'logout' },
};
const UNKNOWN: Refusal = { leave: 'logout' };

async function explain(state: number, enterprise: Enterprise) {
  const { title, leave, isRemembered } = REFUSALS[state] ?? UNKNOWN;
  const isLeaving = await openDialog('confirm', {
    title: title ? storedText(title) : storedOwnText('deviceUnusable'),
    confirmTitle: storedText(leave),
  });
  if (!isLeaving) return;
  if (isRemembered) LocalStoreManager.saveUserLastSelectedEnterpriseId(enterprise.id);
  else LocalStoreManager.clearUserLastSelectedEnterpriseId();
  await signOut();
}

/** Changes to another enterprise; the window then shows only its data. */
export function useEnterpriseSwitch() {
  const dispatch = useAppDispatch();
  const [isSwitching, setSwitching] = useState(false);

  const didSelectedEnterprise = async (enterprise: Enterprise) => {
    if (isSwitching || String(enterprise.id) === String(AuthorizationManager.currentEnterprise)) return;
    if ((await desktop.call('leaveViews', {})) === false) return;
    setSwitching(true);
    desktop.tell('willChangeEnterprise');
    void dispatch(closeAssistant());
    try {
      const reply = await deviceManagement(enterprise);
      if (!reply) throw new Error('no token');
      // Not awaited, so that the page can be used again behind the question: the user may stay in this enterprise.
      if (reply.state !== 1) return void explain(reply.state, enterprise);
      await changeCurrentEnterprise(enterprise);
      LocalStoreManager.saveUserLastSelectedEnterpriseId(enterprise.id);
      dispatch(closeSettings());
    } catch (error) {
      logger.error('切换租户失败:selectedEnterprise', error);
      Toast.showTextWithKey('switchEnterpriseFailed');
    } finally {
      setSwitching(false);
    }
  };
  return { isSwitching, didSelectedEnterprise };
}
