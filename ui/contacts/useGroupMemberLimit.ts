import { useEffect } from 'react';
import { ChannelService } from '../services/messages';
import { useAppDispatch, useAppState, type Work } from '../store';

const getChatConfiguration = (): Work => async dispatch => {
  const groupMemberLimit = await ChannelService.getGroupMemberLimit();
  dispatch({ type: 'LOAD_GROUP_MEMBER_LIMIT', groupMemberLimit });
};

/** The highest number of members in a group; undefined until the server has told it. */
export function useGroupMemberLimit() {
  const dispatch = useAppDispatch();
  useEffect(() => void dispatch(getChatConfiguration()), [dispatch]);
  return useAppState(({ chat }) => chat.groupMemberLimit);
}
