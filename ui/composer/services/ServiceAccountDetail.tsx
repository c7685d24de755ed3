import { Button } from 'antd';
import type { ServiceAccount } from '../../services/servers';
import { useText } from '../../texts';
import { PopModal } from '../../widgets/PopModal';
import { ServicePicture } from './ServiceAccountRow';

interface ServiceNumberDetailProps {
  data?: ServiceAccount;
  isBusy: boolean;
  serviceFollowed(account: ServiceAccount): void;
  cancelServiceFollowed(account: ServiceAccount): void;
  openServiceChannel(account: ServiceAccount): void;
  modalClose(): void;
}

/** A panel beside the list that describes an account, and leads to its conversation. */
export function ServiceAccountDetail({ data, isBusy, modalClose, ...actions }: ServiceNumberDetailProps) {
  const text = useText();
  return (
    <PopModal isOpen={data !== undefined} modalClose={modalClose} className="service-detail">
      {data && (
        <>
          <ServicePicture id={data.id} />
          <h3>{data.name}</h3>
          <p>{data.description}</p>
          {data.currentUserSubscribed ? (
            <>
              <Button type="primary" onClick={() => actions.openServiceChannel(data)}>
                {text('sendMessages')}
              </Button>
              <Button loading={isBusy} onClick={() => actions.cancelServiceFollowed(data)}>
                {text('unfollow')}
              </Button>
            </>
          ) : (
            <Button type="primary" loading={isBusy} onClick={() => actions.serviceFollowed(data)}>
              {text('followServiceChannels')}
            </Button>
          )}
        </>
      )}
    </PopModal>
  );
}
