import { Button, type InputRef } from 'antd';
import { type Ref, useRef, useState } from 'react';
import { StartGroupChatIcon } from '../icons';
import { openDialog, openDialogs, type Place } from '../services/dialogs';
import { useSession } from '../services/session';
import { LocalStoreManager } from '../services/stores/localStoreManager';
import { useAppDispatch } from '../store';
import type { FoundKind, SearchAllResult } from '../store/chat/search';
import { useText } from '../texts';
import { PopModal } from '../widgets/PopModal';
import { type SearchBox, SearchInput } from '../widgets/SearchInput';
import { keepFocus } from './keepFocus';
import { isMyself, openHit, showVisitCard } from './openHit';
import { HitList, type Walk } from './results/HitList';
import { type Hit, heightOf, type Row } from './results/hits';
import { sectionRows } from './results/sectionRows';
import { SearchHistoryPanel } from './SearchHistoryPanel';
import { type Section, useSections } from './sections';
import { useOwnText } from './texts';
import { useSearch } from './useSearch';
import './ModuleSearchBox.css';

interface GlobalSearchResultListProps {
  sections: readonly Section[];
  found?: SearchAllResult;
  walk: Ref<Walk>;
  onChoose(hit: Hit): void;
  onFace(id: string, place: Place): void;
  /** Continues the search in the dialog, on the tab for messages or on the first one. */
  onSearchMore(tab?: 'search_tab_key_message'): void;
}

/** The best results of each kind, with buttons for more and for the dialog that searches everything. */
function GlobalSearchResultList({ sections, found, onSearchMore, ...list }: GlobalSearchResultListProps) {
  const text = useText();
  const ownText = useOwnText();
  const [expanded, setExpanded] = useState<ReadonlySet<FoundKind>>(new Set());
  const toggle = (kind: FoundKind) => {
    const others = new Set(expanded);
    if (!others.delete(kind)) others.add(kind);
    setExpanded(others);
  };
  const rows: Row[] = found
    ? sectionRows(sections, found, {
        text,
        expanded,
        lineOf: ({ kind }, hidden) => ({
          line: hidden ? `${text('seeAll')}(${hidden})` : text('collapse'),
          onPress: () => (kind === 'channelMsgs' ? onSearchMore('search_tab_key_message') : toggle(kind)),
        }),
      })
    : [];
  const isSearching = found?.state === 'start';
  if (found && !rows.length) rows.push({ key: 'none', line: isSearching ? ownText('loading') : text('noResultsYet') });
  rows.push({ key: 'search-more', searchMore: true });
  const height = rows.reduce((sum, row) => sum + heightOf(row), 0);
  return (
    <div className="module-search-results" style={{ height }}>
      <HitList rows={rows} keyword={found?.keyword ?? ''} {...list} onSearchMore={() => onSearchMore()} />
    </div>
  );
}

interface ModuleSearchBoxProps {
  /** The tab that contains the field. It decides whether apps are searched, or people and conversations. */
  tab: 'native://communicate' | 'native://contact' | 'native://application';
  hideGroupButton?: boolean;
}

/** The search field above a tab's list, with the button that starts a conversation. */
export function ModuleSearchBox({ tab, hideGroupButton }: ModuleSearchBoxProps) {
  const text = useText();
  const dispatch = useAppDispatch();
  const hasPeople = useSession(({ config }) => Boolean(config.enable_contacts));
  const sections = useSections().filter(({ kind }) => (kind === 'apps') === (tab === 'native://application'));
  const { typed, found, search } = useSearch(sections.map(({ kind }) => kind));
  const [isOpen, setOpen] = useState(false);
  const field = useRef<InputRef>(null);
  const box = useRef<SearchBox>(null);
  const walk = useRef<Walk>(null);

  const clearSearch = () => {
    box.current?.setInput('');
    search('');
    setOpen(false);
  };
  const openPanel = () => {
    setOpen(true);
    search(typed, true);
  };
  const finish = (isDone: boolean) => {
    if (!isDone) return;
    clearSearch();
    field.current?.blur();
  };
  const onBlur = () => {
    const isLent = openDialogs.get().some(({ name }) => name === 'visitCard' || name === 'confirm');
    // If the field is still the active element, only the window has lost the focus, and the panel stays.
    if (!isLent && document.activeElement !== field.current?.input) setOpen(false);
  };
  const onSearchMore = (tab?: 'search_tab_key_message', channel?: string) => {
    clearSearch();
    void openDialog('globalSearch', { keyword: typed.trim(), tab, channel });
  };
  const onChoose = (hit: Hit) => {
    const keyword = found?.keyword;
    if (isMyself(hit)) LocalStoreManager.addSaveSearchHistoryKeyword(keyword);
    if (hit.kind !== 'channelMsgs' || hit.item.msg) return void dispatch(openHit(hit, keyword)).then(finish);
    LocalStoreManager.addSaveSearchHistoryKeyword(keyword);
    if (tab === 'native://communicate') return onSearchMore('search_tab_key_message', hit.item.id);
    clearSearch();
    void openDialog('searchHistory', { keyword, channel: hit.item.id });
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys come from the search field
    <div className="module-search" onKeyDown={event => isOpen && walk.current?.onKeyDown(event)}>
      {/* After Escape the field keeps the focus, so that a click on it doesn't count as focusing it again. */}
      {/* biome-ignore lint/a11y: the box itself draws nothing */}
      <div className="module-search-field" onBlur={onBlur} onClickCapture={() => isOpen || openPanel()}>
        <SearchInput
          setInputRef={field}
          setRef={box}
          onFocus={openPanel}
          onChange={typed => {
            walk.current?.clearSelect();
            setOpen(true);
            search(typed, !typed);
          }}
        />
      </div>
      {hasPeople && !hideGroupButton && (
        <Button
          aria-label={text('newChat')}
          title={text('newChat')}
          icon={<StartGroupChatIcon width={16} height={16} color="--Ic05" />}
          onClick={() => void openDialog('createChat', {})}
        />
      )}
      <PopModal isOpen={isOpen} modalClose={() => setOpen(false)} className="module-search-panel">
        {/* biome-ignore lint/a11y/noStaticElementInteractions: what can be done is in its buttons */}
        <div onMouseDown={keepFocus}>
          {!typed && (
            <SearchHistoryPanel
              onDidSelectedItem={keyword => {
                box.current?.setInput(keyword);
                search(keyword, true);
              }}
            />
          )}
          <GlobalSearchResultList
            key={found?.keyword}
            sections={sections}
            found={found}
            walk={walk}
            onChoose={onChoose}
            onFace={(id, place) => void showVisitCard(id, place).then(finish)}
            onSearchMore={onSearchMore}
          />
        </div>
      </PopModal>
    </div>
  );
}
