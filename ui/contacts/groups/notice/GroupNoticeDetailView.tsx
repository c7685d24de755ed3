import { Button } from 'antd';
import { MessageText } from '../../../messages/cards';
import { useText } from '../../../texts';
import { FaceText } from '../../../widgets/ListFaces';

interface GroupNoticeDetailViewProps {
  announcement: string;
  /** For those who may change it. */
  onEdit?(): void;
}

export function GroupNoticeDetailView({ announcement, onEdit }: GroupNoticeDetailViewProps) {
  const text = useText();
  if (!announcement)
    return <FaceText text={text('no_group_notice')} action={onEdit && { text: text('edit'), run: onEdit }} />;
  return (
    <>
      <div className="detail-scroll notice-text">
        <MessageText text={announcement} />
      </div>
      {onEdit ? (
        <Button onClick={onEdit}>{text('edit')}</Button>
      ) : (
        <p className="notice-rule">{text('group_notice_edit_permissions')}</p>
      )}
    </>
  );
}
