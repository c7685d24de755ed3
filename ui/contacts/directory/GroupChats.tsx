import { Virtuoso } from 'react-virtuoso';
import type { ChannelListItem } from '../../../shared/records';
import { database } from '../../services/database';
import { openDialog } from '../../services/dialogs';
import { makeEnterpriseQueue } from '../../services/here';
import { useLoaded } from '../../services/useLoaded';
import { compareNames } from '../../services/utils/text';
import { useAppDispatch, useAppState } from '../../store';
import { enterChannel } from '../../store/chat/goTo';
import { useText } from '../../texts';
import { GroupAvatar } from '../../widgets/GroupAvatar';
import { FaceText } from '../../widgets/ListFaces';
import { walkRows } from '../../widgets/walkButtons';
import { useOwnText } from '../texts';
import { ROW } from './DepartmentView';

const titleOf = ({ title, name }: ChannelListItem) => title || name;

/** A list that changes quickly doesn't make the database count for each change. */
const inTurn = makeEnterpriseQueue();
const countMembers = (signal: AbortSignal) =>
  inTurn(() => (signal.aborted ? undefined : database.query('countMembers')));

/** The user's groups, sorted by name. */
export function GroupChats({ isShow }: { isShow: boolean }) {
  const text = useText();
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const channelList = useAppState(({ chat }) => chat.channelList);
  const groups = channelList
    .filter(({ type }) => type === 'GROUP')
    .sort((a, b) => compareNames(titleOf(a), titleOf(b)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever comes or goes changes the list
  const counts = useLoaded(signal => (isShow ? countMembers(signal) : undefined), [isShow, channelList]);
  return (
    <div className="directory-page">
      <header className="page-head">
        <h2>{text('chatGroup')}</h2>
      </header>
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
                  <span className="directory-name">{titleOf(group)}</span>
                  {counts?.[group.id] && <small className="directory-count">({counts[group.id]})</small>}
                </span>
              </span>
            </button>
          )}
        />
      ) : (
        <FaceText
          text={ownText('noGroups')}
          action={{ text: text('newChat'), run: () => void openDialog('createChat', {}) }}
        />
      )}
    </div>
  );
}
