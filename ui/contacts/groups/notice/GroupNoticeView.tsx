import { useEffect, useState } from 'react';
import { openDialog } from '../../../services/dialogs';
import { type ActiveChannel, useAppDispatch, useAppState } from '../../../store';
import { publishGroupNotice } from '../../../store/chat/groupActions';
import { closeGroupNoticePage, setGroupNoticeRead } from '../../../store/chat/groupNotice';
import { useText } from '../../../texts';
import { SubPage } from '../pages';
import { roleOf } from '../roles';
import { GroupNoticeDetailView } from './GroupNoticeDetailView';
import { GroupNoticeEditor } from './GroupNoticeEditor';
import './GroupNoticeView.css';

/** The announcement of the open group, which its owner and administrators can edit. */
export function GroupNoticeView({ channel }: { channel: ActiveChannel }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const loaded = useAppState(({ chat }) => chat.groupNoticeDetail);
  const notice = loaded?.channel === channel.id ? loaded : undefined;
  const announcement = notice?.announcement || '';
  const { isEditing, defaultValue } = channel.noticePage ?? {};
  /** Undefined while the announcement isn't being edited. */
  const [draft, setDraft] = useState(isEditing ? defaultValue || announcement : undefined);
  const { isManager } = roleOf(channel);

  // Whenever an announcement is loaded or changed while it is shown, it counts as read.
  useEffect(() => void (notice?.state === 'success' && dispatch(setGroupNoticeRead())), [notice, dispatch]);

  const close = () => void dispatch(closeGroupNoticePage());
  const leave = async () => {
    const isLost = draft !== undefined && draft !== announcement;
    const question = {
      alertType: 'info' as const,
      title: text('tip'),
      message: text('exitAnnouncementConfirm'),
      confirmTitle: text('continueEditing'),
      cancelTitle: text('exit'),
      isConfirmSafer: true,
    };
    if (!isLost || !(await openDialog('confirm', question))) close();
  };
  const publish = async () => {
    if (!isManager) {
      const message = text('announcementPublishPermissions');
      const title = text('tip');
      await openDialog('confirm', { alertType: 'info', title, message, confirmTitle: text('gotIt'), cancelTitle: '' });
      return setDraft(undefined);
    }
    const isDone = await openDialog('confirm', {
      alertType: 'info',
      title: text('tip'),
      message: text(draft ? 'publishAnnouncementConfirm' : 'clearAnnouncementConfirm'),
      confirmTitle: text(draft ? 'publish' : 'sure'),
      danger: !draft,
      work: () => dispatch(publishGroupNotice(channel, draft ?? '')),
    });
    if (isDone) close();
  };

  return (
    <SubPage title={text('groupAnnouncement')} className="notice-page" onBack={() => void leave()}>
      {draft === undefined ? (
        <GroupNoticeDetailView
          state={notice?.state}
          announcement={announcement}
          onEdit={isManager ? () => setDraft(announcement) : undefined}
        />
      ) : (
        <GroupNoticeEditor
          value={draft}
          isChanged={draft !== announcement}
          onChange={setDraft}
          onLeave={() => void leave()}
          onFinish={() => void publish()}
        />
      )}
    </SubPage>
  );
}
