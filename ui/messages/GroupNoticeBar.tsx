import { ArrowRightIcon } from '../icons';
import { beginningOf } from '../services/utils/text';
import { useAppDispatch, useAppState } from '../store';
import { openGroupNoticePage } from '../store/chat/groupNotice';
import './GroupNoticeBar.css';

/** Shows the open group's announcement until the user has read it. */
export function GroupNoticeBar() {
  const dispatch = useAppDispatch();
  const notice = useAppState(({ chat }) => chat.groupNoticeDetail);
  const id = useAppState(({ chat }) => chat.activeChannel?.id);
  if (!notice?.announcement || notice.channel !== id || notice.readState === '1') return null;
  const { channel, announcement } = notice;
  return (
    <button
      type="button"
      className="group-notice-bar"
      onClick={() => dispatch(openGroupNoticePage(channel, announcement))}
    >
      <svg viewBox="0 0 16 16" aria-hidden="true">
        <path d="M2 6.2v3.6h2.6L10 13V3L4.6 6.2zM12.2 5.6a3.6 3.6 0 0 1 0 4.8" />
      </svg>
      <span dir="auto">{beginningOf(announcement)}</span>
      <ArrowRightIcon width={16} color="--Ic07" />
    </button>
  );
}
