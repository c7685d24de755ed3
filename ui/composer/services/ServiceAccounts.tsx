import { type MouseEvent, useRef, useState } from 'react';
import { ArrowRightIcon, ServiceAccountsIcon } from '../../icons';
import { openMenu } from '../../services/menu';
import type { ServiceAccount } from '../../services/servers';
import { Toast } from '../../services/toast';
import { useAppDispatch, useAppState } from '../../store';
import { openChannel } from '../../store/chat/openChannel';
import { followService, unfollowService } from '../../store/chat/serviceAccounts';
import { isServiceChannel } from '../../store/chat/unread';
import { useText } from '../../texts';
import { IconButton } from '../../widgets/IconButton';
import { ListFaces } from '../../widgets/ListFaces';
import { PopModal } from '../../widgets/PopModal';
import { useOwnText } from '../texts';
import { SearchButton } from './SearchButton';
import { ServiceAccountDetail } from './ServiceAccountDetail';
import { ServiceAccountRow } from './ServiceAccountRow';
import { useServiceAccounts, useServiceSearch } from './useServiceAccounts';
import './ServiceAccounts.css';

/** Lists the service accounts that the user follows, or all of them. It is shown in place of the messages. */
export function ServiceAccounts() {
  const text = useText();
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const channels = useAppState(({ chat }) => chat.channelList);
  const { page, setPage, state, rows, reloadPageData } = useServiceAccounts();
  const found = useServiceSearch();
  const [selected, select] = useState<ServiceAccount>();
  const [busy, setBusy] = useState<string>();
  const isFollowedPage = page === 'followed';
  const panels = useRef<HTMLDivElement>(null);
  // While an account's conversation is open, the list is hidden behind it and ignores clicks.
  const isHidden = useAppState(({ chat }) => Boolean(chat.activeChannel && isServiceChannel(chat.activeChannel)));

  function openServiceChannel({ id, group }: ServiceAccount) {
    // People who answer for an account are members of its group, and write to each other there.
    if (channels.some(channel => channel.id === group)) return Toast.showTextWithKey('cannotAccessServiceChannel');
    const channel = channels.find(({ serviceId }) => serviceId === id);
    if (channel) void dispatch(openChannel(channel));
    else Toast.show(ownText('noConversation'));
  }

  async function setFollowed(account: ServiceAccount, isFollowed: boolean) {
    setBusy(account.id);
    const hasChanged = await dispatch(isFollowed ? followService(account) : unfollowService(account));
    setBusy(undefined);
    if (!hasChanged) return Toast.showTextWithKey('requestFailed');
    select(shown => (shown?.id === account.id ? { ...shown, currentUserSubscribed: isFollowed } : shown));
    await reloadPageData();
  }
  const openRowMenu = (account: ServiceAccount) => (event: MouseEvent) => {
    const isFollowed = Boolean(account.currentUserSubscribed);
    const label = text(isFollowed ? 'unfollow' : 'followServiceChannels');
    openMenu(event.nativeEvent, [{ text: label, run: () => void setFollowed(account, !isFollowed) }]);
  };

  return (
    <div className="services">
      <header className="page-head">
        {!isFollowedPage && (
          <button type="button" className="icon-button" title={ownText('back')} onClick={() => setPage('followed')}>
            <ArrowRightIcon width={18} height={18} color="--Ic03" style={{ transform: 'scaleX(-1)' }} />
          </button>
        )}
        <h2>{text(isFollowedPage ? 'followedServiceChannels' : 'allServiceChannels')}</h2>
        <SearchButton key={page} results={panels} onChange={found.search} />
        {isFollowedPage && (
          <IconButton
            Icon={ServiceAccountsIcon}
            color="--Ic04"
            title={text('allServiceChannels')}
            onClick={() => setPage('all')}
          />
        )}
      </header>
      <div className="service-list">
        <ListFaces
          state={state}
          isEmpty={!rows.length}
          emptyText={text(isFollowedPage ? 'noFollowedServiceChannels' : 'noServiceChannels')}
          emptyAction={isFollowedPage ? { text: text('allServiceChannels'), run: () => setPage('all') } : undefined}
          onRetry={() => void reloadPageData()}
        >
          {rows.map(account => (
            <ServiceAccountRow
              key={account.id}
              data={account}
              hideFollowed={isFollowedPage}
              unreadCount={isFollowedPage ? channels.find(({ id }) => id === account.fiber)?.unreadCount : undefined}
              onDidSelectedListItem={() => {
                if (isFollowedPage) openServiceChannel(account);
                // If a panel is open, the click only closes it.
                else if (!selected && !found.isSearching) select(account);
              }}
              onContextMenu={openRowMenu(account)}
            />
          ))}
        </ListFaces>
      </div>
      <div ref={panels}>
        <PopModal isOpen={found.isSearching && !selected && !isHidden} className="service-results">
          <ListFaces
            state={found.state}
            isEmpty={!found.loaded?.length}
            emptyText={text('noServiceChannels')}
            onRetry={found.retry}
          >
            {found.loaded?.map(account => (
              <ServiceAccountRow key={account.id} data={account} onDidSelectedListItem={() => select(account)} />
            ))}
          </ListFaces>
        </PopModal>
        <ServiceAccountDetail
          data={isHidden ? undefined : selected}
          isBusy={busy !== undefined && busy === selected?.id}
          serviceFollowed={account => void setFollowed(account, true)}
          cancelServiceFollowed={account => void setFollowed(account, false)}
          openServiceChannel={openServiceChannel}
          modalClose={() => select(undefined)}
        />
      </div>
    </div>
  );
}
