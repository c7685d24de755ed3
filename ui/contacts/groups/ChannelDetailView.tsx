import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { openDialogs } from '../../services/dialogs';
import { eventBus } from '../../services/eventBus';
import { logger } from '../../services/logger';
import { openedMenu } from '../../services/menu';
import { type ActiveChannel, useAppDispatch, useAppState } from '../../store';
import { refreshChannel } from '../../store/chat/oneChannel';
import { GuardedPart } from '../../widgets/Guarded';
import { useFocusReturn } from '../../widgets/useFocusReturn';
import { ChannelInfo } from './ChannelInfo';
import { GroupAdministratorsView } from './GroupAdministratorsView';
import { GroupAllMembersView } from './GroupAllMembersView';
import { GroupManagerView } from './GroupManagerView';
import { GroupNoticeView } from './notice/GroupNoticeView';
import type { DetailPage } from './pages';
import { roleOf } from './roles';
import './ChannelDetailView.css';

/** Hears of Escape and of the mouse being pressed elsewhere, while no dialog or menu is open above. */
function useLeaving(panel: RefObject<HTMLElement | null>, onLeave: () => void) {
  const leave = useEffectEvent((event: { preventDefault?(): void }) => {
    if (openDialogs.get().length || openedMenu.get()) return;
    event.preventDefault?.();
    const field = document.activeElement as HTMLElement | null;
    if (panel.current?.contains(field)) field?.blur(); // what is being written there is taken over
    onLeave();
  });
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && !event.isComposing && !event.defaultPrevented) leave(event);
    };
    document.addEventListener('keydown', press);
    const endMouse = eventBus.addListener('wrapBoxOnMouseDown', () => leave({}));
    return () => {
      document.removeEventListener('keydown', press);
      endMouse();
    };
  }, []);
}

function Panel({ channel }: { channel: ActiveChannel }) {
  const [page, setPage] = useState<DetailPage>();
  const { isOwner, isManager } = roleOf(channel);
  const back = () => setPage(undefined);
  const { openTime } = channel.openGroupNoticePageData ?? {};
  if (openTime) return <GroupNoticeView key={openTime} channel={channel} />;
  if (page === 'members') return <GroupAllMembersView channel={channel} onBack={back} />;
  if (page === 'administrators' && isOwner)
    return <GroupAdministratorsView channel={channel} onBack={() => setPage('manager')} />;
  if (page === 'manager' && isManager) return <GroupManagerView channel={channel} onBack={back} onShow={setPage} />;
  return <ChannelInfo channel={channel} onShow={setPage} />;
}

/** Who is in the open conversation and how it is set up, in a panel over its right edge. */
export function ChannelDetailView({ onClose }: { onClose(): void }) {
  const dispatch = useAppDispatch();
  const panel = useRef<HTMLDivElement>(null);
  const channel = useAppState(({ chat }) => chat.activeChannel);
  const id = channel?.id;
  useLeaving(panel, onClose);
  useEffect(() => {
    if (id) dispatch(refreshChannel(id)).catch(error => logger.error('updateGroupChannelInfo', error));
  }, [id, dispatch]);
  useFocusReturn();
  useEffect(() => panel.current?.focus({ preventScroll: true }), []);

  return (
    <div
      ref={panel}
      className="channel-detail"
      role="dialog"
      aria-label={channel?.title ?? undefined}
      tabIndex={-1}
      onMouseDown={event => event.stopPropagation()}
    >
      <GuardedPart>{channel && <Panel key={id} channel={channel} />}</GuardedPart>
    </div>
  );
}
