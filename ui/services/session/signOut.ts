import { desktop } from '../../../desktop/page';
import type { MessageKey } from '../../texts';
import { exchange, RequestError } from '../http/requests';
import { logger } from '../logger';
import { clearAutoLoginInfo } from '../stores/autoLogin';
import { UsageStatistics } from '../usageStatistics';
import { timeoutPromise } from '../utils/waiting';
import { chat, tenantPassport, tilo } from './endpoints';
import { refresh } from './renewal';
import { endSession, session } from './state';

const tellAll = () => Promise.all([tenantPassport.signOut(), tilo.signOut(), chat.signOut()].map(exchange));

/** Ends the session at every server. Fails where one of them can't be reached or doesn't agree, once all were asked. */
async function destroyToken() {
  let replies = await tellAll();
  const { refusedToken } = replies[0] ?? {};
  // The passport ends a session only for a valid token.
  if (refusedToken && (await refresh(refusedToken, true)).status === 200) replies = await tellAll();
  const [, , chatReply] = replies;
  // The chat server has let go of the session whatever it answers.
  const refused = replies.find(reply => reply.failure || !(reply.hasAgreed || reply === chatReply));
  if (refused) throw new RequestError(refused);
}

/** Servers that keep silent are not waited for longer than this. */
const LONGEST_GOODBYE_MS = 10_000;

async function sayGoodbye(functionType: string) {
  const sayIt = async () => {
    await destroyToken();
    UsageStatistics.sendPv({ functionID: 'desktop', functionType });
    await UsageStatistics.sendLocalPv();
  };
  try {
    await timeoutPromise(sayIt(), LONGEST_GOODBYE_MS, 'signOut');
  } catch (error) {
    logger.warn('a server does not know that the session has ended', error);
  }
}

let goodbyes: Promise<void> | undefined;

function leave(functionType: string, reason?: MessageKey) {
  if (session.end && goodbyes !== undefined) return goodbyes;
  clearAutoLoginInfo(); // first, since the program may be ended at any moment
  endSession(reason);
  goodbyes = sayGoodbye(functionType);
  return goodbyes;
}

/** The program starts anew, whatever the servers say. */
export async function signOutNow() {
  await leave('logout');
  desktop.tell('signOut');
}
/** Asks first whoever has something to save in a hosted page. */
export async function signOut() {
  if ((await desktop.call('leaveViews', {})) !== false) await signOutNow();
}

/** The main window says why, and starts the program anew by `startAnew`. */
export const forceSignOut = async (functionType: string, reason: MessageKey) => leave(functionType, reason);

/** The servers are told first that the session has ended. */
export async function startAnew() {
  await goodbyes;
  desktop.tell('forceSignOut');
}
