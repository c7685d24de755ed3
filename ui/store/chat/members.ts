import { EVERYBODY } from '../../../shared/records';
import { ContactsService } from '../../services/people';
import type { Work } from '..';

/** Looks up whom one can mention in the open conversation: of a group everybody first, then each member. */
export const initChannelMembers = (): Work => async (dispatch, getState) => {
  const { id, type, members = [] } = getState().chat.activeChannel ?? {};
  if (type !== 'GROUP' && type !== 'DIRECT') return;
  const people = await ContactsService.findByIds(...members);
  const { activeChannel } = getState().chat;
  if (activeChannel?.id !== id || activeChannel?.members !== members) return;
  const everybody = type === 'GROUP' ? [{ id: EVERYBODY, display: 'all' }] : [];
  const membersDisplay = people.map(({ id, name, is_group_admin, name_global, pinyin, update_time }) => ({
    ...{ id, display: name ?? '', isadmin: is_group_admin },
    ...{ name_global, pinyin, update_time },
  }));
  dispatch({ type: 'LOAD_MEMBERS', membersDisplay: [...everybody, ...membersDisplay] });
};
