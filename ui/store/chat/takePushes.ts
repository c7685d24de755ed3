import type { ChannelListItem } from '../../../shared/records';
import type { Push } from '../../services/messages';
import { AouthorizationManager } from '../../services/session';
import type { Work } from '..';
import { changeChannel, changeFacts, compareChannels, type Reader, sortPushes } from './channels';
import { changeMessages } from './messages';

/** Brings all that the server told in one go into the list and the open conversation, in one change. */
export const takePushes =
  (pushes: readonly Push[]): Work<void> =>
  (dispatch, getState) => {
    const { chat, channel: tabs } = getState();
    const isChatShown = (tabs.activeTabId ?? tabs.defaultActiveTabId) === 'native://communicate';
    const reader: Reader = {
      id: String(AouthorizationManager.getUid()),
      openChannel: chat.activeChannel?.id,
      isLooking: isChatShown && document.hasFocus(),
    };
    const sorted = sortPushes(pushes);
    const changed = (channel: ChannelListItem) =>
      (sorted.get(channel.id) ?? []).reduce<ChannelListItem | undefined>(
        (channel, push) => channel && changeChannel(channel, push, reader),
        channel,
      );
    const channelList = chat.channelList.flatMap(channel => changed(channel) ?? []).sort(compareChannels);

    const { activeChannel } = chat;
    const about = sorted.get(reader.openChannel ?? '') ?? [];
    const { msgList, isTheEnd, hasNewer, bottomNoticeNum, notSaveStates } = about.reduce(changeMessages, chat);
    dispatch({
      type: 'TAKE_PUSHES',
      channelList,
      activeChannel: activeChannel && changed(activeChannel) ? about.reduce(changeFacts, activeChannel) : null,
      ...{ msgList, isTheEnd, hasNewer, bottomNoticeNum, notSaveStates },
    });
  };
