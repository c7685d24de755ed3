import { type KeyboardEvent, type MouseEvent, useId } from 'react';
import type { FavoriteContent } from '../../../shared/records';
import { FavoritesDeleteIcon, FavoritesForwardIcon } from '../../icons';
import { InNoticeChannel, MessageBody, SummaryLine } from '../../messages/cards';
import { Toast } from '../../services/toast';
import { useDayAndClock } from '../../services/today';
import { WindowManager } from '../../services/windowManager';
import { useAppDispatch } from '../../store';
import { deleteFavorite } from '../../store/chat/favorites';
import { useText } from '../../texts';
import { IconButton } from '../../widgets/IconButton';
import { isByKey } from '../../widgets/isByKey';
import { useOwnText } from '../texts';
import { canForward, confirmDelete, forwardFavorite, isMerged } from './actions';
import { usePartnersTitle, useSourceTitle } from './titles';

/** How many messages of a merged favorite are shown. */
const SHOWN = 4;

function Merged({ favorite }: { favorite: FavoriteContent }) {
  const ownText = useOwnText();
  const title = usePartnersTitle(favorite) ?? ownText('mergedRecords');
  const { messageList } = favorite;
  return (
    <div className="favorite-merged">
      <strong>{title}</strong>
      {messageList.slice(0, SHOWN).map((message, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an entry is nothing but its place
        <p key={place}>
          <SummaryLine message={message} />
        </p>
      ))}
      {messageList.length > SHOWN && <p>...</p>}
    </div>
  );
}

/** A favorite with its source and the buttons for it. */
export function FavoriteRow({ favorite }: { favorite: FavoriteContent }) {
  const text = useText();
  const source = useSourceTitle(favorite);
  const time = useDayAndClock(favorite.collectTime);
  const dispatch = useAppDispatch();
  const body = useId();
  const [message] = favorite.messageList;
  const hasWindow = isMerged(favorite) || Boolean(message?.type.includes('text'));

  /**
   * Texts and merged messages open in a window. Clicks on links and buttons, the second of a double click, and selecting
   * text don't open it.
   */
  const open = ({ currentTarget, target, detail }: MouseEvent | KeyboardEvent) => {
    if (detail > 1 || (target as Element).closest('a, button') || getSelection()?.toString()) return;
    if (hasWindow) void WindowManager.open('favoriteChatMsgDetailWindow', favorite);
    else currentTarget.querySelector<HTMLElement>('.favorite-body button')?.click();
  };
  const remove = async ({ currentTarget }: MouseEvent) => {
    const row = currentTarget.closest('li');
    const next = row?.nextElementSibling ?? row?.previousElementSibling;
    const isDone = await confirmDelete(() => dispatch(deleteFavorite(favorite.collectId)));
    if (isDone) Toast.showTextWithKey('deleteSucceeded');
    if (!isDone || !isByKey()) return;
    // The keyboard was on the row. Now it is on the question, which is in the page until the next frame.
    requestAnimationFrame(() => next?.querySelector<HTMLElement>('.favorite-tools button:last-child')?.focus());
  };
  return (
    <li
      className="favorite-row"
      tabIndex={hasWindow ? 0 : undefined}
      onClick={open}
      onKeyDown={event => event.key === 'Enter' && event.target === event.currentTarget && open(event)}
    >
      <div id={body} className="favorite-body">
        <InNoticeChannel value>
          {message && !isMerged(favorite) ? (
            <MessageBody message={message} place="favorites" />
          ) : (
            <Merged favorite={favorite} />
          )}
        </InNoticeChannel>
      </div>
      <footer>
        <span>{source}</span>
        {favorite.collectTime !== 0 && <time>{time}</time>}
        <div className="favorite-tools">
          {canForward(favorite) && (
            <IconButton
              isSmall
              Icon={FavoritesForwardIcon}
              title={text('forward')}
              aria-describedby={body}
              onClick={() => forwardFavorite(favorite)}
            />
          )}
          <IconButton
            isSmall
            Icon={FavoritesDeleteIcon}
            title={text('delete')}
            aria-describedby={body}
            onClick={event => void remove(event)}
          />
        </div>
      </footer>
    </li>
  );
}
