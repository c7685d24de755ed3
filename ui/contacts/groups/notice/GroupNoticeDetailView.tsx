import { Button } from 'antd';
import { MessageText } from '../../../messages/cards';
import { type GroupNoticeDetail, useAppDispatch } from '../../../store';
import { loadGroupNotice } from '../../../store/chat/groupNotice';
import { useText } from '../../../texts';
import { ListFaces } from '../../../widgets/ListFaces';

interface GroupNoticeDetailViewProps {
  state?: GroupNoticeDetail['state'];
  announcement: string;
  /** Missing if the user may not change it. */
  onEdit?(): void;
}

export function GroupNoticeDetailView({ state, announcement, onEdit }: GroupNoticeDetailViewProps) {
  const text = useText();
  const dispatch = useAppDispatch();
  return (
    <ListFaces
      state={state}
      isEmpty={!announcement}
      emptyText={text('noGroupAnnouncement')}
      emptyAction={onEdit && { text: text('edit'), run: onEdit }}
      onRetry={() => void dispatch(loadGroupNotice())}
      height={32}
      hasPicture={false}
    >
      <div className="detail-scroll notice-text">
        <MessageText text={announcement} />
      </div>
      {onEdit ? (
        <Button onClick={onEdit}>{text('edit')}</Button>
      ) : (
        <p className="notice-rule">{text('announcementEditPermissions')}</p>
      )}
    </ListFaces>
  );
}
