import { useCallback, useEffect, useState } from 'react';
import { desktop } from '../../../desktop/page';
import { logger } from '../../services/logger';
import { useAppDispatch, useAppState } from '../../store';
import { loadAllCollectChatMsgs } from '../../store/chat/favorites';
import { useText } from '../../texts';
import { ListFaces } from '../../widgets/ListFaces';
import { FavoriteRow } from './FavoriteRow';
import './FavoritesPage.css';

/** All that the user has kept; asked for anew each time the page is shown. */
export function FavoritesPage({ isShow }: { isShow: boolean }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const favorites = useAppState(({ chat }) => chat.collectListData) ?? [];
  const [state, setState] = useState<'start' | 'success' | 'error'>('start');
  const load = useCallback(async () => {
    setState('start');
    try {
      await dispatch(loadAllCollectChatMsgs());
      setState('success');
    } catch (error) {
      logger.error('loadAllCollectChatMsgs', error);
      setState('error');
    }
  }, [dispatch]);
  useEffect(() => {
    if (isShow) void load();
  }, [isShow, load]);
  useEffect(() => desktop.on('update-favorite-list-data', () => void load()), [load]);

  return (
    <div className="favorites-page">
      <header className="page-head" data-title-strip>
        <h2>{text('favorites')}</h2>
      </header>
      <div className="favorites-rows">
        <ListFaces
          state={state}
          isEmpty={!favorites.length}
          emptyText={text('favorite_msgs_empty')}
          emptyPicture="favorites"
          onRetry={() => void load()}
          height={96}
          hasPicture={false}
        >
          <ul>
            {favorites.map(favorite => (
              <FavoriteRow key={favorite.collectId} favorite={favorite} />
            ))}
          </ul>
        </ListFaces>
      </div>
    </div>
  );
}
