import { useEffect, useState } from 'react';
import { Virtuoso } from 'react-virtuoso';
import type { ChannelListItem } from '../../../shared/records';
import { logger } from '../../services/logger';
import { ChannelService } from '../../services/messages';
import { compareNames } from '../../services/utils/text';
import { useAppDispatch, useAppState } from '../../store';
import { enterChannel } from '../../store/chat/goTo';
import { useText } from '../../texts';
import { GroupAvatar } from '../../widgets/GroupAvatar';
import { FaceText } from '../../widgets/ListFaces';
import { walkRows } from '../../widgets/walkButtons';
import { useOwnText } from '../ownTexts';
import { ROW } from './DepartmentView';

const titleOf = ({ title, name }: ChannelListItem) => title || name;

/** The user's groups by their names. */
export function GroupChats() {
  const text = useText();
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const groups = useAppState(({ chat }) => chat.channelList)
    .filter(({ type }) => type === 'GROUP')
    .sort((a, b) => compareNames(titleOf(a), titleOf(b)));
  const [counts, setCounts] = useState<Record<string, number>>();
  useEffect(() => {
    ChannelService.countMembers()
      .then(setCounts)
      .catch(error => logger.error('GroupChats', error));
  }, []);
  return (
    <div className="directory-page">
      <header className="page-head">{text('chatGroup')}</header>
      {groups.length ? (
        <Virtuoso
          className="directory-rows"
          onKeyDown={walkRows}
          data={groups}
          fixedItemHeight={ROW}
          initialItemCount={Math.min(groups.length, 12)}
          computeItemKey={(_, { id }) => id}
          itemContent={(_, group) => (
            <button type="button" className="row-button directory-row" onClick={() => dispatch(enterChannel(group.id))}>
              <span className="row-picture directory-picture" aria-hidden>
                <GroupAvatar members={group.memberUsers} />
              </span>
              <span className="directory-text" title={titleOf(group)}>
                <span>
                  {titleOf(group)}
                  {counts?.[group.id] && <small>({counts[group.id]})</small>}
                </span>
              </span>
            </button>
          )}
        />
      ) : (
        <FaceText text={ownText('noGroups')} />
      )}
    </div>
  );
}
