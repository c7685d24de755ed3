import { useEffect, useMemo, useState } from 'react';
import type { AppLocale, ChannelListItem } from '../../../shared/records';
import { database } from '../../services/database';
import { logger } from '../../services/logger';
import { alike, ContactsService, nameIn, useNamesakes } from '../../services/people';
import { useSession } from '../../services/session';
import { useLoading } from '../../services/useLoaded';
import { pause } from '../../services/utils/waiting';
import { useAppDispatch, useAppState } from '../../store';
import { getDefaultChannelList } from '../../store/chat/loadChannels';
import { type MessageKey, useLocale } from '../../texts';
import { useChannelTitles } from '../../widgets/channelTitle';
import { type Target, targetOfChannel, targetOfPerson } from './targets';

/** The search begins this long after the last key. */
const PAUSE_MS = 200;

export interface Section {
  title: MessageKey;
  targets: readonly Target[];
}

/**
 * The conversations in their present order. It doesn't change while the dialog is open, so that nothing moves under the
 * pointer.
 */
function useRecent() {
  const dispatch = useAppDispatch();
  const [recent, setRecent] = useState(useAppState(({ chat }) => chat.channelList));
  const isMissing = !recent.length; // windows other than the main one haven't loaded them
  useEffect(() => {
    if (!isMissing) return;
    dispatch(async (dispatch, getState) => {
      await dispatch(getDefaultChannelList());
      setRecent(getState().chat.channelList);
    }).catch(error => logger.error('ForwardModal/initDefaultChannels error:', error));
  }, [isMissing, dispatch]);
  return recent;
}

async function findPeople(keyword: string, me: string, locale: AppLocale): Promise<Target[]> {
  const people = ((await ContactsService.find(keyword)) ?? []).filter(({ id }) => id !== me);
  const targets = await Promise.all(
    people.map(async person => {
      const path = await ContactsService.findFullPathDepts(person.org_id);
      return targetOfPerson(
        person,
        path.map(department => nameIn(locale, department) ?? ''),
      );
    }),
  );
  const neighbours = new Set(alike(targets, ({ name, detail }) => `${name}\n${detail}`));
  return targets.map((target, place) =>
    neighbours.has(target) ? { ...target, detail: [target.detail, people[place]?.code].join(' | ') } : target,
  );
}

async function findGroups(keyword: string, channels: readonly ChannelListItem[]) {
  const found = (await database.query('findGroupChannel', { keyword })) ?? [];
  return found.flatMap(({ id }) => channels.find(channel => channel.id === id) ?? []);
}

/**
 * The targets to choose from: the latest conversations, or the results of a search. `isCurrent` is false while the
 * results are still those of an earlier keyword.
 */
export function useTargets(keyword: string): { sections: readonly Section[]; isCurrent: boolean; retry?: () => void } {
  const titleOf = useChannelTitles();
  const locale = useLocale();
  const recent = useRecent();
  const me = useSession(({ profile }) => String(profile?.id));
  const hasPeople = useSession(({ config }) => config.enable_contacts === 1);

  const {
    loaded: found,
    state,
    retry,
  } = useLoading(
    async signal => {
      if (keyword.trim()) await pause(PAUSE_MS);
      if (!keyword.trim() || signal.aborted) return undefined;
      const [groups, people] = await Promise.all([
        findGroups(keyword, recent),
        hasPeople ? findPeople(keyword, me, locale) : [],
      ]);
      const sections: Section[] = [
        { title: 'groupChat', targets: groups.map(channel => targetOfChannel(channel, titleOf(channel))) },
        { title: 'contactPersons', targets: people },
      ];
      return { keyword, sections };
    },
    [keyword, recent, me, hasPeople, titleOf, locale],
  );

  const latest = useMemo(() => {
    const shown = recent.filter(({ type }) => type !== 'ServiceNumberList' && type !== 'CAST');
    return shown.map(channel => targetOfChannel(channel, titleOf(channel)));
  }, [recent, titleOf]);
  const details = useNamesakes(useMemo(() => latest.map(({ key, name }) => ({ id: key, display: name })), [latest]));
  const sections = useMemo((): readonly Section[] => {
    const targets = latest.map(target =>
      details.has(target.key) ? { ...target, detail: details.get(target.key) } : target,
    );
    return [{ title: 'recentChats', targets }];
  }, [latest, details]);
  if (keyword.trim() && state === 'error') return { sections: [], isCurrent: true, retry };
  if (keyword.trim() && found) return { sections: found.sections, isCurrent: found.keyword === keyword };
  return { sections, isCurrent: !keyword.trim() };
}
