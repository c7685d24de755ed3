/*
 * Searches all sections at once and shows the results by tab. A single useSearch call covers the
 * kinds of every section, so changing the tab starts no search but picks another part of found.
 * The first tab mixes the sections through sectionRows, the others list one kind, and messages get
 * their own two-part view. Whichever list is drawn fills walk, through which the dialog passes on
 * the keys pressed in it. Opening a result or starting a conversation from a visit card closes the
 * dialog when the answer is true.
 */
import { Tabs } from 'antd';
import { useRef, useState } from 'react';
import type { DialogProps, SearchTabKey } from '../services/dialogs';
import { useAppDispatch } from '../store';
import { useText } from '../texts';
import { BaseModal } from '../widgets/BaseModal';
import { CloseButton } from '../widgets/CloseButton';
import { ListFaces } from '../widgets/ListFaces';
import { type SearchBox, SearchInput } from '../widgets/SearchInput';
import { keepFocus } from './keepFocus';
import { openHit, showVisitCard } from './openHit';
import { HitList, type Walk } from './results/HitList';
import { type Hit, rowsOf } from './results/hits';
import { SearchMessageResults } from './results/SearchMessageResults';
import { sectionRows } from './results/sectionRows';
import { SearchHistoryPanel } from './SearchHistoryPanel';
import { useSections } from './sections';
import { useSearch } from './useSearch';
import './GlobalSearchModal.css';

/**
 * Belongs to no section: the lookup by tab has to fail for this key, since a missing section is
 * what selects the mixed list.
 */
const ALL = 'search_tab_key_all';

/**
 * A legend only. The arrows and Enter are handled by the list behind walk, and Escape by onEscape
 * of the dialog, so a change of keys there has to be repeated here.
 */
function KeyHints() {
  const text = useText();
  const hints = [
    ['↑ ↓', 'moveCursor'],
    ['↵', 'selectItem'],
    ['Esc', 'exitSearch'],
  ] as const;
  return (
    <footer className="search-keys">
      {hints.map(([key, does]) => (
        <span key={key}>
          <kbd>{key}</kbd> {text(does)}
        </span>
      ))}
    </footer>
  );
}

/** The dialog that searches everything: people, conversations, messages, files and apps. */
export function GlobalSearchModal({ input, close }: DialogProps<'globalSearch'>) {
  const text = useText();
  const dispatch = useAppDispatch();
  const sections = useSections();
  const { typed, found, search } = useSearch(
    sections.map(({ kind }) => kind),
    input.keyword,
  );
  // Can hold the key of a tab that has no section. The lookup then finds nothing, and both the
  // active tab and the rows fall back to the mixed list.
  const [tab, setTab] = useState<SearchTabKey>(input.tab ?? ALL);
  const box = useRef<SearchBox>(null);
  const walk = useRef<Walk>(null);

  // Shared by results and visit cards: false means that the search goes on, so the dialog stays
  // open.
  const finish = (isDone: boolean) => isDone && close();
  // Passes the keyword of the results, which can lag behind the field, so that the remembered
  // keyword is the one that led to this hit.
  const open = (hit: Hit) => void dispatch(openHit(hit, found?.keyword)).then(finish);
  const section = sections.find(one => one.tab === tab);

  // Answers null before there are any results, so that the history panel can stand alone under the
  // tabs.
  const results = () => {
    if (!found) return null;
    const { keyword } = found;
    const rows = section
      ? rowsOf(section.kind, found[section.kind])
      : sectionRows(sections, found, {
          text,
          // Writes the number of hidden rows behind the title, such as (4) when four are left out,
          // and leads to the tab that lists them all.
          lineOf: ({ tab, moreTitle }, hidden) => ({
            line: `${text('showMoreIn', { title: text(moreTitle) })}(${hidden})`,
            onPress: () => setTab(tab),
          }),
        });
    // A tab whose own kind has arrived counts as loaded, even if the search as a whole is still
    // running or has failed; the mixed list follows the overall state. The keys contain the
    // keyword, so new results start without the old selection. The conversation the dialog was
    // opened for is preselected only while the keyword is still the initial one.
    return (
      <ListFaces
        state={section && found[section.kind] ? 'success' : found.state}
        isEmpty={!rows.length}
        emptyText={text('noResultsYet')}
        emptyPicture="search"
        onRetry={() => search(typed, true)}
        height={56}
      >
        {section?.kind === 'channelMsgs' ? (
          <SearchMessageResults
            key={keyword}
            channelMsgs={found.channelMsgs ?? []}
            keyword={keyword}
            defaultSelected={keyword === input.keyword ? input.channel : undefined}
            walk={walk}
            onOpen={open}
          />
        ) : (
          <HitList
            key={`${tab} ${keyword}`}
            rows={rows}
            keyword={keyword}
            isOneKind={Boolean(section)}
            walk={walk}
            onChoose={open}
            onFace={(id, place) => void showVisitCard(id, place).then(finish)}
          />
        )}
      </ListFaces>
    );
  };

  return (
    <BaseModal
      isOpen
      contentLabel={text('search')}
      onEscape={() => close()}
      onKeyDown={event => walk.current?.onKeyDown(event)}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: what can be done is in its buttons */}
      <div className="global-search" onMouseDown={keepFocus}>
        <header>
          <SearchInput
            setRef={box}
            defaultText={input.keyword}
            onChange={typed => {
              // Until new results replace the list, its old rows can still be chosen by Enter, so
              // the selection is dropped at the first change.
              walk.current?.clearSelect();
              search(typed, !typed);
            }}
          />
          <CloseButton onClick={() => close()} />
        </header>
        <Tabs
          activeKey={section?.tab ?? ALL}
          onChange={key => setTab(key as SearchTabKey)}
          tabBarGutter={24}
          items={[
            { key: ALL, label: text('allTab') },
            ...sections.map(({ tab, tabTitle }) => ({ key: tab, label: text(tabTitle) })),
          ]}
        />
        <main>
          {!typed && (
            <SearchHistoryPanel
              onDidSelectedItem={keyword => {
                box.current?.setInput(keyword);
                search(keyword, true);
              }}
            />
          )}
          {results()}
        </main>
        <KeyHints />
      </div>
    </BaseModal>
  );
}
