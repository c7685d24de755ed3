import type { MouseEvent } from 'react';
import type { ServiceAccount } from '../../services/servers';
import { useText } from '../../texts';
import { ChannelAvatar } from '../../widgets/ChannelAvatar';
import { CountBadge } from '../../widgets/CountBadge';

interface ServiceNumberListItemProps {
  data: ServiceAccount;
  unreadCount?: number;
  hideFollowed?: boolean;
  onDidSelectedListItem(): void;
  onContextMenu?: (event: MouseEvent) => void;
}

/** An account in the list: name, description, and whether the user follows it. */
export function ServiceAccountRow({
  data,
  unreadCount,
  hideFollowed,
  onDidSelectedListItem,
  onContextMenu,
}: ServiceNumberListItemProps) {
  const text = useText();
  return (
    <button
      type="button"
      className="row-button service-row"
      onClick={onDidSelectedListItem}
      onContextMenu={onContextMenu}
    >
      <ServicePicture id={data.id} />
      <span className="service-row-text">
        <strong>{data.name}</strong>
        {data.description && <span title={data.description}>{data.description}</span>}
      </span>
      {data.currentUserSubscribed && !hideFollowed && <em>{text('alreadyFollowed')}</em>}
      <CountBadge count={unreadCount} />
    </button>
  );
}

export const ServicePicture = ({ id }: { id: string }) => (
  <span className="row-picture service-picture">
    <ChannelAvatar channel={{ type: 'CAST', serviceId: id, name: '', title: '' }} />
  </span>
);
