/*
 * Offers earlier keywords for another search and lets the user delete them. The stored list is
 * copied into state, and each deletion first changes the store and then reads it again, which
 * redraws the panel. While editing, the keywords can't be chosen, and each one has a delete button
 * instead.
 */
import { Button } from 'antd';
import { useState } from 'react';
import { DeleteIcon, DeleteMessagesIcon } from '../icons';
import { openDialog } from '../services/dialogs';
import { LocalStoreManager } from '../services/stores/localStoreManager';
import { useText } from '../texts';
import './SearchHistoryPanel.css';

/** The last keywords that have led to a result, the newest first. */
export function SearchHistoryPanel({ onDidSelectedItem }: { onDidSelectedItem(keyword: string): void }) {
  const text = useText();
  // The function itself is passed, so the store is read on the first render only. Keywords saved
  // elsewhere later don't show up until readAgain runs or the panel is mounted anew.
  const [keywords, setKeywords] = useState(LocalStoreManager.getSearchHistoryKeywords);
  const [isEditing, setEditing] = useState(false);
  // Has to stay below the hooks, which must run in every render. Deleting the last keyword ends
  // here too, and the whole panel disappears.
  if (!keywords.length) return null;

  const readAgain = () => setKeywords(LocalStoreManager.getSearchHistoryKeywords());
  const deleteAll = async () => {
    // The dialog takes the focus from the search field. ModuleSearchBox looks for the name confirm
    // among the open dialogs and then keeps its panel, and so this component, on screen.
    const isSure = await openDialog('confirm', {
      alertType: 'warning',
      danger: true,
      title: text('deleteSearchHistoryConfirm'),
      confirmTitle: text('delete'),
      cancelTitle: text('cancel'),
    });
    if (!isSure) return;
    LocalStoreManager.deleteAllSearchHistoryKeywords();
    // Comes after the deletion, since reading first would put the deleted keywords back into
    // state.
    readAgain();
  };
  return (
    <section className="search-history">
      <header>
        <h4 className="rows-title">{text('searchHistory')}</h4>
        {isEditing ? (
          <>
            <Button type="link" size="small" onClick={() => void deleteAll()}>
              {text('deleteAll')}
            </Button>
            <Button type="link" size="small" onClick={() => setEditing(false)}>
              {text('finish')}
            </Button>
          </>
        ) : (
          <Button
            type="text"
            size="small"
            aria-label={text('delete')}
            title={text('delete')}
            icon={<DeleteMessagesIcon width={16} height={16} color="--Ic05" />}
            onClick={() => setEditing(true)}
          />
        )}
      </header>
      <ul>
        {keywords.map(keyword => (
          <li key={keyword}>
            <button type="button" disabled={isEditing} title={keyword} onClick={() => onDidSelectedItem(keyword)}>
              {keyword}
            </button>
            {isEditing && (
              <button
                type="button"
                aria-label={`${text('delete')} ${keyword}`}
                onClick={() => {
                  LocalStoreManager.deleteSearchHistoryKeyword(keyword);
                  readAgain();
                }}
              >
                <DeleteIcon width={14} height={14} color="--Ic10" />
              </button>
            )}
          </li>
        ))}
      </ul>
    </section>
  );
}
