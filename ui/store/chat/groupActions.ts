/** What people do to a group; the server decides whether they may. Each answers whether it has agreed. */
import type { ChannelListItem } from '../../../shared/records';
import { beforeLeaving } from '../../services/here';
import { logger } from '../../services/logger';
import { ChannelService } from '../../services/messages';
import { ChannelApi } from '../../services/servers';
import { extractTxtMsg } from '../../services/utils/mentions';
import type { MessageKey } from '../../texts';
import type { Work } from '..';
import { agree, change } from './channelActions';
import { loadGroupNotice } from './groupNotice';
import { sendMsg } from './sendMsg';

type Group = ChannelListItem;
type People = readonly string[];

export const renameChannel = (group: Group, name: string) =>
  change(group, () => ChannelApi.changeGroupName(group.id, name), {
    after: { name, title: name },
    failed: 'groupNameChangeFailed',
  });

export const changeInvitePermission = (group: Group, admin_invite_only: boolean) =>
  change(group, () => ChannelApi.adminsInviteMembersOnly(group.id, admin_invite_only), {
    after: { admin_invite_only },
  });

/** Nobody but its administrators may write, or everybody again. */
export const handleChangeTaboo = (group: Group, silent: boolean) =>
  change(group, () => ChannelApi.handleChangeTaboo(group.id, silent), {
    after: { silent },
    done: 'tabooSucceed',
    failed: 'tabooFailed',
  });

export const addGroupMember = (group: Group, people: People) =>
  change(group, () => ChannelApi.addGroupMembersV1(group.id, people), {
    done: 'groupChatMemberAddSucceed',
    failed: 'groupChatMemberAddFailed',
  });

export const deleteGroupMember = (group: Group, people: People) =>
  change(group, () => ChannelApi.deleteGroupMembersV1(group.id, people), {
    done: 'groupChatMemberDeleteSucceed',
    failed: 'groupChatMemberDeleteFailed',
  });

export const transFromGroup = (group: Group, owner: string) =>
  change(group, () => ChannelApi.TransformGroupsV1(group.id, owner), {});

export const AddAdministrator = (group: Group, people: People) =>
  change(group, () => ChannelApi.AddAdministrator(group.id, people), {});

export const deleteAdministrator = (group: Group, people: People) =>
  change(group, () => ChannelApi.DeleteAdministrator(group.id, people), {});

/** It goes from the list, and closes where it is open. */
const leave =
  (id: string, ask: (id: string) => Promise<unknown>, failed?: MessageKey): Work<Promise<boolean>> =>
  async (dispatch, getState) => {
    if (!(await agree(() => ask(id), failed))) return false;
    const { channelList, activeChannel } = getState().chat;
    dispatch({
      type: 'QUIT_GROUP_SUCCESS',
      channelList: channelList.filter(channel => channel.id !== id),
      activeChannel: activeChannel?.id === id ? null : activeChannel,
    });
    await ChannelService.deleteChannel(id).catch(error => logger.error('a group that was left is still stored', error));
    return true;
  };

export const quitGroupChannel = (id: string) => leave(id, ChannelApi.quitGroupChannel, 'quitGroupFailed');
/** For everybody. */
export const dismissChannel = (id: string) => leave(id, ChannelApi.deleteChannel);

/** Tells a group something new, which it gets as a message too; an empty text takes back what it was told. */
export const publishGroupNotice =
  ({ id, type }: Group, text: string): Work<Promise<boolean>> =>
  async dispatch => {
    const saving = agree(() => ChannelApi.saveGroupNotice(id, text), 'group_notice_publish_fail');
    if (!(await beforeLeaving(saving))) return false;
    const message = { ...extractTxtMsg(text), messageType: 'text/announce', channelType: type } as const;
    // How that goes is seen beside the message itself.
    if (text) dispatch(sendMsg(message, id)).catch(error => logger.error('publishGroupNotice', error));
    await dispatch(loadGroupNotice());
    return true;
  };
