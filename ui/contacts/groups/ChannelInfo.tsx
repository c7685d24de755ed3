import { useState } from 'react';
import { openDialog } from '../../services/dialogs';
import { WindowManager } from '../../services/windowManager';
import { type ActiveChannel, useAppDispatch, useAppState } from '../../store';
import { muteChannel, stickChannel } from '../../store/chat/channelActions';
import { dismissChannel, quitGroupChannel } from '../../store/chat/groupActions';
import { openGroupNoticePage } from '../../store/chat/groupNotice';
import { useText } from '../../texts';
import { SearchInput } from '../../widgets/SearchInput';
import { GroupName } from './GroupName';
import { MemberTiles } from './MemberTiles';
import { membersOf } from './members';
import { LinkRow, type PlaceProps, SwitchRow } from './pages';
import { roleOf } from './roles';

function NoticeRow({ channel, autoFocus }: { channel: ActiveChannel; autoFocus: boolean }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const notice = useAppState(({ chat }) => chat.groupNoticeDetail);
  const { announcement, state } = notice?.channel === channel.id ? notice : {};
  const missing = roleOf(channel).isManager ? 'publishingNotifiesMembers' : 'announcementNotSet';
  return (
    <LinkRow
      title={text('groupAnnouncement')}
      autoFocus={autoFocus}
      onClick={() => dispatch(openGroupNoticePage(channel.id))}
    >
      <small>{announcement || (state === 'success' && text(missing))}</small>
    </LinkRow>
  );
}

function LeaveRow({ channel }: { channel: ActiveChannel }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const { isOwner } = roleOf(channel);
  if (isOwner && channel.serviceId) return null;
  const title = text(isOwner ? 'dismissGroup' : 'quitGroup');
  const ask = () =>
    void openDialog('confirm', {
      title,
      message: text(isOwner ? 'dismissGroupConfirm' : 'quitGroupConfirm'),
      danger: true,
      work: () => dispatch(isOwner ? dismissChannel(channel.id) : quitGroupChannel(channel.id)),
    });
  return (
    <button type="button" className="detail-row detail-warning" onClick={ask}>
      {title}
    </button>
  );
}

/** The first page of the panel. */
export function ChannelInfo({ channel, from, onShow }: { channel: ActiveChannel } & PlaceProps) {
  const text = useText();
  const dispatch = useAppDispatch();
  const members = membersOf(useAppState(({ chat }) => chat.membersDisplay));
  const [keyword, setKeyword] = useState('');
  const isGroup = channel.type === 'GROUP';
  return (
    <section className="detail-page">
      {isGroup && <SearchInput placeholder={text('searchGroupMember')} onChange={setKeyword} />}
      <div className="detail-scroll">
        <MemberTiles channel={channel} members={members} keyword={keyword} />
        {!keyword && (
          <>
            {isGroup && (
              <>
                <LinkRow
                  title={`${text('seeAllGroupMembers')}(${members.length})`}
                  autoFocus={from === 'members'}
                  onClick={() => onShow('members')}
                />
                <GroupName channel={channel} />
                <NoticeRow channel={channel} autoFocus={from === 'notice'} />
                {roleOf(channel).isManager && !channel.serviceId && (
                  <LinkRow
                    title={text('groupManagement')}
                    autoFocus={from === 'manager'}
                    onClick={() => onShow('manager')}
                  />
                )}
              </>
            )}
            <LinkRow title={text('chatHistory')} onClick={() => void WindowManager.open('chatHistory', channel)} />
            <SwitchRow
              title={text('stickChat')}
              isOn={channel.stick}
              onChange={isOn => dispatch(stickChannel(channel, isOn))}
            />
            <SwitchRow
              title={text('muteNotifications')}
              isOn={channel.dnd}
              onChange={isOn => dispatch(muteChannel(channel, isOn))}
            />
            {isGroup && <LeaveRow channel={channel} />}
          </>
        )}
      </div>
    </section>
  );
}
