/** What people do to a group; the server decides whether they may. Each answers whether it has agreed. */
import { type ChannelListItem, type ChannelRecord, isInTrouble, isSuccess } from '../../../shared/records';
import { beforeLeaving } from '../../services/here';
import { RequestError } from '../../services/http/requests';
import { logger } from '../../services/logger';
import { ChannelService } from '../../services/messages';
import { once } from '../../services/once';
import { ChannelApi } from '../../services/servers';
import { getUid } from '../../services/session';
import { extractTxtMsg } from '../../services/utils/mentions';
import type { MessageKey } from '../../texts';
import type { Work } from '..';
import { agree, alter } from './channelActions';
import { loadGroupNotice } from './groupNotice';
import { dropChannel } from './oneChannel';
import { sendMsg } from './sendMsg';

type People = readonly string[];

const areAll = (people: People, among: ChannelRecord['members'] = []) => people.every(id => among.includes(id));
const isNone = (people: People, among: ChannelRecord['members'] = []) => !people.some(id => among.includes(id));

export const renameChannel = alter(
  'name',
  ChannelApi.changeGroupName,
  (group, name) => group.name === name,
  name => ({ after: { name, title: name }, failed: 'groupNameChangeFailed' }),
);

export const changeInvitePermission = alter(
  'invite',
  ChannelApi.adminsInviteMembersOnly,
  ({ control }, isOn: boolean) => control?.onlyAdminInviteNewMember === isOn,
  admin_invite_only => ({ after: { admin_invite_only } }),
);

/** Nobody but its administrators may write, or everybody again. */
export const silenceGroup = alter(
  'mute',
  ChannelApi.silenceGroup,
  (group, silent) => Boolean(group.silent) === silent,
  silent => ({ after: { silent }, done: 'muteAllChanged', failed: 'muteAllChangeFailed' }),
);

export const addGroupMember = alter(
  'add',
  ChannelApi.addGroupMembers,
  ({ members }, people: People) => areAll(people, members),
  () => ({ done: 'groupMembersAdded', failed: 'addGroupMembersFailed' }),
);

export const deleteGroupMember = alter(
  'remove',
  ChannelApi.deleteGroupMembers,
  ({ members }, people: People) => isNone(people, members),
  () => ({ done: 'groupMembersRemoved', failed: 'removeGroupMembersFailed' }),
);

export const transferGroup = alter('owner', ChannelApi.transferGroup, (group, owner) => group.owner === owner);

export const addAdministrator = alter('promote', ChannelApi.addAdministrator, ({ administrators }, people: People) =>
  areAll(people, administrators),
);

export const deleteAdministrator = alter(
  'demote',
  ChannelApi.deleteAdministrator,
  ({ administrators }, people: People) => isNone(people, administrators),
);

/** Whether the server says that a group isn't the user's any more. Some refuse with status 200. */
const isGone = ({ status, code, isUnanswered }: RequestError) =>
  status === 403 || status === 404 || (isSuccess(status) && !isUnanswered && !isInTrouble(status, code));

async function hasLeft(id: string) {
  try {
    return isNone([getUid()], (await ChannelApi.findById(id)).members);
  } catch (error) {
    if (error instanceof RequestError && isGone(error)) return true;
    throw error;
  }
}

/** It goes from the list, and closes where it is open. */
const leave =
  (id: string, ask: (id: string) => Promise<unknown>, failed?: MessageKey): Work<Promise<boolean>> =>
  async dispatch => {
    const look = () => hasLeft(id);
    const work = () => once(`leave ${id}`, () => ask(id), look);
    if (!(await agree(work, failed))) return false;
    dispatch(dropChannel(id));
    await ChannelService.deleteChannel(id).catch(error => logger.error('a group that was left is still stored', error));
    return true;
  };

export const quitGroupChannel = (id: string) => leave(id, ChannelApi.quitGroupChannel, 'quitGroupFailed');
/** For everybody. */
export const dismissChannel = (id: string) => leave(id, ChannelApi.deleteChannel);

/** Tells a group something new, which it gets as a message too; an empty text takes back what it was told. */
export const publishGroupNotice =
  ({ id, type }: ChannelListItem, text: string): Work<Promise<boolean>> =>
  async dispatch => {
    const saving = agree(() => ChannelApi.saveGroupNotice(id, text), 'publishAnnouncementFailed');
    if (!(await beforeLeaving(saving))) return false;
    const message = { ...extractTxtMsg(text), messageType: 'text/announce', channelType: type } as const;
    // How that goes is seen beside the message itself.
    if (text) dispatch(sendMsg(message, id)).catch(error => logger.error('publishGroupNotice', error));
    await dispatch(loadGroupNotice());
    return true;
  };
