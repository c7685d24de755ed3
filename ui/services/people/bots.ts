import { useEffect } from 'react';
import { Live, useLive } from '../live';
import { type Change, LocalDb } from '../localDb';
import { logger } from '../logger';
import { type BotProfile, UserDirectoryApi } from '../servers';

export interface Bot extends BotProfile {
  /** Address of its picture. */
  avatarUrl?: string;
}

const bots = new Live<Bot>();
let loading: Promise<readonly Bot[]> | undefined;

function keep(profiles: readonly BotProfile[]): readonly Bot[] {
  const found = profiles.map(profile => ({
    ...profile,
    avatarUrl: profile.avatar && UserDirectoryApi.getBotImgByBotAvatar(profile.avatar),
  }));
  for (const bot of found) bots.set(bot.id, bot);
  return found;
}

async function fetchBots() {
  const profiles = await UserDirectoryApi.getAllBotProfiles();
  const database = await LocalDb.getDb();
  await database.write([['bexa_bot', 'clear'], ...profiles.map((bot): Change => ['bexa_bot', 'put', bot])]);
  return keep(profiles);
}

/** All bots of the enterprise: those that are stored at once, while the server is asked for newer ones behind them. */
export function loadBots(): Promise<readonly Bot[]> {
  loading ??= (async () => {
    const stored = await (await LocalDb.getDb()).getAll('bexa_bot');
    const fetched = fetchBots();
    if (!stored.length) return fetched;
    fetched.catch(error => logger.error('loadBots', error));
    return keep(stored);
  })();
  loading.catch(() => (loading = undefined)); // the next caller tries again
  return loading;
}

export function forgetBots() {
  loading = undefined;
  bots.clear();
}

export const isBot = (id: string) => id.startsWith('BOT');

const load = () => void loadBots().catch(error => logger.error('loadBots', error));

/** What is known of a bot at this moment. */
export function findBot(id: string): Bot | undefined {
  const bot = bots.get(id);
  if (!bot) load();
  return bot;
}

export function useBot(id = ''): Bot | undefined {
  const bot = useLive(bots, id);
  useEffect(() => {
    if (id && !bot) load();
  }, [id, bot]);
  return bot;
}
