/*
 * Keeps the bots of the enterprise in memory for components, filled from the local database and
 * then from the server. `useBot` starts the loading when it misses a bot, and leaving the
 * enterprise drops both the bots and the loading.
 */
import { useEffect } from 'react';
import { forEnterprise, whileHere } from '../here';
import { Live, useLive } from '../live';
import { type Change, LocalDb } from '../localDb';
import { logger } from '../logger';
import { type BotProfile, UserDirectoryApi } from '../servers';

export interface Bot extends BotProfile {
  /** Address of its picture. */
  avatarUrl?: string;
}

const bots = new Live<Bot>();
let loading: Promise<void> | undefined;
forEnterprise(() => {
  loading = undefined;
  bots.clear();
});

function keep(profiles: readonly BotProfile[]) {
  for (const { avatar, ...profile } of profiles)
    bots.set(profile.id, { ...profile, avatarUrl: avatar && UserDirectoryApi.getBotPicture(avatar) });
}

async function fetchBots() {
  const profiles = await UserDirectoryApi.getAllBotProfiles();
  const database = await LocalDb.getDb();
  // Clearing and refilling go in one write, so bots that the server no longer lists leave the
  // store too.
  await database.write([['bexa_bot', 'clear'], ...profiles.map((bot): Change => ['bexa_bot', 'put', bot])]);
  keep(profiles);
}

/** All bots of the enterprise: those that are stored at once, while the server is asked for newer ones behind them. */
function loadBots() {
  // A finished load stays here, so further misses don't ask again. With nothing stored, callers
  // wait for the server and get its failure.
  loading ??= (async () => {
    const stored = await whileHere(LocalDb.getDb().then(db => db.getAll('bexa_bot')));
    const fetched = fetchBots();
    if (!stored.length) return fetched;
    fetched.catch(error => logger.error('loadBots', error));
    keep(stored);
  })();
  loading.catch(() => (loading = undefined)); // the next caller tries again
  return loading;
}

export const isBot = (id: string) => id.startsWith('BOT');

export function useBot(id = ''): Bot | undefined {
  const bot = useLive(bots, id);
  useEffect(() => {
    if (id && !bot) loadBots().catch(error => logger.error('loadBots', error));
  }, [id, bot]);
  return bot;
}
