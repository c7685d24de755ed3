import { useMemo } from 'react';
import type { SearchTabKey } from '../services/dialogs';
import { useSession } from '../services/session';
import { useAppState } from '../store';
import type { FoundKind } from '../store/chat/search';
import type { MessageKey } from '../texts';

/** A kind of results with its titles: above its rows, on its tab in the dialog, and on the button that leads there. */
export interface Section {
  kind: FoundKind;
  tab: SearchTabKey;
  title: MessageKey;
  tabTitle: MessageKey;
  moreTitle: MessageKey;
  /** The tab that the enterprise must have for these results to be shown. */
  needs?: `native://${string}`;
}

const section = (kind: FoundKind, tab: SearchTabKey, titles: MessageKey[], needs?: Section['needs']): Section => {
  const [title, tabTitle = title, moreTitle = title] = titles as [MessageKey];
  return { kind, tab, title, tabTitle, moreTitle, needs };
};
const CHAT = 'native://communicate';
const sections: readonly Section[] = [
  section('contacts', 'search_tab_key_contacts', ['contactPersons', 'contactsTab', 'contactsTab']),
  section('groupChats', 'search_tab_key_chatGroup', ['groups', 'groupsTab'], CHAT),
  section('channelMsgs', 'search_tab_key_message', ['chatRecords', 'messagesTab'], CHAT),
  section('allFileMsgs', 'search_tab_key_chat_file', ['chatFiles'], CHAT),
  section('apps', 'search_tab_key_application', ['apps', 'appsTab'], 'native://application'),
  section('utility', 'search_tab_key_utilities', ['utilitiesTitle', 'utilitiesTitle', 'utilities']),
];

/** The kinds of results that the enterprise has, in their order. */
export function useSections() {
  const tabs = useAppState(({ tabs }) => tabs.navList);
  const hasPeople = useSession(({ config }) => config.enable_contacts === 1);
  return useMemo(
    () =>
      sections.filter(({ kind, needs }) =>
        kind === 'contacts' ? hasPeople : !needs || tabs.some(({ uri }) => uri === needs),
      ),
    [tabs, hasPeople],
  );
}
