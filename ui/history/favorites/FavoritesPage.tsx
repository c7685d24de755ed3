import { useEffect } from 'react';
import { desktop } from '../../../desktop/page';
import { useLoading } from '../../services/useLoaded';
import { useAppDispatch, useAppState } from '../../store';
import { loadFavorites } from '../../store/chat/favorites';
import { useText } from '../../texts';
import { ListFaces } from '../../widgets/ListFaces';
import { FavoriteRow } from './FavoriteRow';
import './FavoritesPage.css';

/** The user's favorites. They are loaded again each time the page is shown. */
export function FavoritesPage({ isShow }: { isShow: boolean }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const favorites = useAppState(({ chat }) => chat.favorites) ?? [];
  const { state, retry } = useLoading(() => (isShow ? dispatch(loadFavorites()) : undefined), [isShow, dispatch]);
  useEffect(() => desktop.on('favoritesChanged', retry), [retry]);

  return (
    <div className="favorites-page">
      <header className="page-head" data-title-strip>
        <h2>{text('favorites')}</h2>
      </header>
      <div className="favorites-rows">
        <ListFaces
          state={state}
          isEmpty={!favorites.length}
          emptyText={text('noFavorites')}
          emptyPicture="favorites"
          onRetry={retry}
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
