import type { FavoriteContent } from '../../../shared/records';
import { useSender } from '../../services/people';
import { getUid } from '../../services/session';
import { useText } from '../../texts';
import { useChannelTitle } from '../../widgets/channelTitle';

/** What the conversation is called that a favorite comes from. */
export const useSourceTitle = ({ channelType: type, channelName: title, title_en }: FavoriteContent) =>
  useChannelTitle({ type, title, title_en });

/** The title for a direct conversation, with both names. */
export function usePartnersTitle(favorite: FavoriteContent) {
  const text = useText();
  const name1 = useSender(getUid())?.name || localStorage.getItem('usernamezh') || '';
  const name2 = useSourceTitle(favorite);
  return favorite.channelType === 'DIRECT' ? text('chatRecordsBetween', { name1, name2 }) : undefined;
}
