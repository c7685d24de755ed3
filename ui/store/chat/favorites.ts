import {
  anything,
  type FavoriteContent,
  type FavoriteEntry,
  id,
  line,
  type Message,
  or,
  read,
  record,
  words,
} from '../../../shared/records';
import { RequestError } from '../../services/http/requests';
import { logger } from '../../services/logger';
import { ChannelService, MessageApi, messagesIn } from '../../services/messages';
import { Toast } from '../../services/toast';
import type { Work } from '..';

const kept = record({
  messageType: or(words, ''),
  /** What the conversation was called. */
  singleMember: or(line, ''),
  channel: or(id, ''),
  messageList: anything,
});

/** Reads one favorite. Answers none where it can't be read, so that all others are still shown. */
function readFavorite({ id, type, content, time }: FavoriteEntry): FavoriteContent[] {
  if (type !== 'CHANNEL_MESSAGE') return [];
  try {
    const { messageType, singleMember, channel, messageList } = read(kept, JSON.parse(content));
    const messages = messagesIn(messageList, channel);
    if (!messages.length) return [];
    return [
      { collectId: id, collectTime: time, messageType, messageList: messages, channel, channelName: singleMember },
    ];
  } catch (error) {
    logger.warn(`the favorite ${id} can’t be read`, error);
    return [];
  }
}

/** All favorites, in the server's order. Fails where they can't be had; those that are shown stay. */
export const loadFavorites = (): Work => async (dispatch, getState) => {
  const entries = (await MessageApi.getFavorites()).flatMap(readFavorite);
  const channels = new Map(getState().chat.channelList.map(channel => [channel.id, channel]));
  for (const { channel } of entries) {
    if (channels.has(channel)) continue;
    const stored = await ChannelService.getChannelById(channel);
    if (stored) channels.set(channel, stored);
  }
  const favorites = entries.map(favorite => {
    const channel = channels.get(favorite.channel);
    if (!channel) return favorite;
    const { type: channelType, title, name, title_en } = channel;
    return { ...favorite, channelName: title || name, title_en, channelType };
  });
  dispatch({ type: 'LOAD_FAVORITES', favorites });
};

/** Keeps messages of the open conversation among the user's favorites, and tells how that went. `isMerged`: as one. */
export const addFavorites =
  (messages: readonly Message[], isMerged = false): Work =>
  async (_, getState) => {
    const { activeChannel } = getState().chat;
    const [first] = messages;
    try {
      if (!activeChannel || !first) throw new Error('nothing was chosen');
      const { id, name, title } = activeChannel;
      if (isMerged) await MessageApi.addMerged(id, title || name, messages);
      else await MessageApi.addMessage(id, title || name, first);
      Toast.showTextWithKey('addFavoriteSucceeded');
    } catch (error) {
      logger.error('messages were not kept', error);
      const isFull = error instanceof RequestError && error.code === 'FavoriteMaxLimitExceeded';
      Toast.showTextWithKey(isFull ? 'favoriteLimitReached' : 'addFavoriteFailed');
    }
  };

/** Fails where the server keeps it. */
export const deleteFavorite =
  (collectId: string): Work =>
  async (dispatch, getState) => {
    await MessageApi.deleteFavorite(collectId);
    const { favorites = [] } = getState().chat;
    dispatch({
      type: 'LOAD_FAVORITES',
      favorites: favorites.filter(favorite => favorite.collectId !== collectId),
    });
    await dispatch(loadFavorites()).catch(error => logger.error('the favorites are not loaded anew', error));
  };
