import { desktop } from '../../../desktop/page';
import type { MessageKey } from '../../texts';
import { eventBus } from '../eventBus';
import { exchange, RequestError } from '../http/requests';
import { logger } from '../logger';
import { clearAutoLoginInfo } from '../stores/autoLogin';
import { UsageStatistics } from '../usageStatistics';
import { timeoutPromise } from '../utils/waiting';
import { chat, tenantPassport, tilo } from './endpoints';

/** Ends the session at every server. Fails where one of them can't be reached or doesn't agree, once all were asked. */
export async function destoryToken() {
  clearAutoLoginInfo();
  const replies = await Promise.all([tenantPassport.signOut(), tilo.signOut(), chat.signOut()].map(exchange));
  const [, , chatReply] = replies;
  // The chat server has let go of the session whatever it answers.
  const refused = replies.find(reply => reply.failure || (reply.status !== 200 && reply !== chatReply));
  if (refused) throw new RequestError(refused);
}

/** Servers that keep silent are not waited for longer than this. */
const LONGEST_GOODBYE_MS = 10_000;

async function leave(functionType: string) {
  const sayGoodbye = async () => {
    await destoryToken();
    UsageStatistics.sendPv({ functionID: 'desktop', functionType });
    await UsageStatistics.sendLocalPv();
  };
  try {
    await Promise.race([sayGoodbye(), timeoutPromise(LONGEST_GOODBYE_MS, 'signOut')]);
  } catch (error) {
    logger.warn('a server does not know that the session has ended', error);
  }
}

/** The program starts anew, whatever the servers say. */
export async function signOut() {
  await leave('logout');
  desktop.tell('signOut');
}

/** The main window says why, and starts the program anew. */
export async function forceSignOut(functionType: string, message: MessageKey) {
  await leave(functionType);
  eventBus.emit('forceSignOut', { message });
}
