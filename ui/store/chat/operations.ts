import type { ChannelListItem } from '../../../shared/records';
import { assign, type Cases, type RequestState } from '../slice';
import type { ActiveChannel, ConversationState } from './conversation';
import type { ListState } from './list';

/** How far the last operation of each kind has got. */
export interface OperationState {
  createStatus?: RequestState;
  renameStatus?: RequestState;
  addMemberStatus?: RequestState;
  deleteMemberStatus?: RequestState;
  /** The group goes to another owner. */
  transformGroupStatus?: RequestState;
  addAdministratorStatus?: RequestState;
  deleteAdministratorStatus?: RequestState;
  deletingAdministrators?: readonly string[] | null;
  stickStatus?: RequestState;
  /** Nobody but its administrators may write. */
  tabooStatus?: RequestState;
  quitStatus?: RequestState;
}

type State = OperationState &
  Pick<ListState, 'channelList' | 'focusChannel'> &
  Pick<ConversationState, 'activeChannel' | 'membersDisplay'>;

/** `activeChannel` is there where the conversation that changed is the open one. */
type Changed = Pick<State, 'channelList' | 'activeChannel'>;
type Left = Pick<State, 'channelList'> & { activeChannel: ActiveChannel | null };
type Done = { status: 'success' };
type Failed = { status: 'error' };
type People = Done & Changed & Pick<State, 'membersDisplay'>;

export interface OperationActions {
  CREATE_CHANNEL_START: object;
  CREATE_CHANNEL_SUCCESS: { focusChannel: ChannelListItem } & Partial<Changed>;
  CREATE_CHANNEL_ERROR: object;
  RENAME_CHANNEL_START: object;
  RENAME_CHANNEL: Done & Changed;
  RENAME_CHANNEL_ERROR: object;
  ADD_GROUPMEMBER_START: object;
  ADD_GROUPMEMBER_SUCCESS: People;
  ADD_GROUPMEMBER_ERROR: Failed;
  DELETE_GROUPMEMBER_START: object;
  DELETE_GROUPMEMBER_SUCCESS: People;
  DELETE_GROUPMEMBER_ERROR: Failed;
  TRANSFORM_GROUP_START: object;
  TRANSFORM_GROUP_SUCCESS: People;
  TRANSFORM_GROUP_ERROR: Failed;
  ADD_ADMINISTRATOR_START: object;
  ADD_ADMINISTRATOR_SUCCESS: People;
  ADD_ADMINISTRATOR_ERROR: Failed;
  DELETE_ADMINISTRATOR_START: { deletingAdministrators: readonly string[] };
  DELETE_ADMINISTRATOR_SUCCESS: People;
  DELETE_ADMINISTRATOR_ERROR: Failed;
  STICK_CHANNEL_START: object;
  STICK_CHANNEL_SUCCESS: Done & Changed;
  STICK_CHANNEL_ERROR: Failed;
  TABOO_CHANNEL_START: object;
  TABOO_CHANNEL_SUCCESS: Done & Changed;
  TABOO_CHANNEL_ERROR: Failed;
  MUTE_CHANNEL_SUCCESS: Changed;
  CHANGE_CHANNEL_INVITE_PERMISSION_SUCCESS: Changed;
  HIDE_CHANNEL_SUCCESS: Left;
  QUIT_GROUP_START: object;
  QUIT_GROUP_SUCCESS: Done & Left;
  QUIT_GROUP_ERROR: Failed;
  DISMISS_CHANNEL_SUCCESS: Left;
  /** Somebody else dismissed the open group. */
  UPDATE_CHANNELLIST_AND_ACTIVECHANNEL: Left;
  UPDATE_CHANNELLIST_ACTIVECHANNEL: Changed;
  UPDATE_GROUP_CHANNEL_OWNER: Changed;
}

type StatusField = {
  [Field in keyof OperationState]-?: Field extends `${string}Status` ? Field : never;
}[keyof OperationState];

/** The three cases that all operations share: begun, done with what it changed, failed. */
const start = (field: StatusField) => () => ({ [field]: 'start' });
const done =
  (field: StatusField) =>
  ({ status, ...changed }: Done & Partial<People>) => ({ ...assign(changed), [field]: status });
const fail = (field: StatusField) => () => ({ [field]: 'error' });

export const operationCases: Cases<State, OperationActions> = {
  CREATE_CHANNEL_START: start('createStatus'),
  CREATE_CHANNEL_SUCCESS: action => ({ ...assign(action), createStatus: 'success' }),
  CREATE_CHANNEL_ERROR: fail('createStatus'),
  RENAME_CHANNEL_START: start('renameStatus'),
  RENAME_CHANNEL: done('renameStatus'),
  RENAME_CHANNEL_ERROR: fail('renameStatus'),
  ADD_GROUPMEMBER_START: start('addMemberStatus'),
  ADD_GROUPMEMBER_SUCCESS: done('addMemberStatus'),
  ADD_GROUPMEMBER_ERROR: fail('addMemberStatus'),
  DELETE_GROUPMEMBER_START: start('deleteMemberStatus'),
  DELETE_GROUPMEMBER_SUCCESS: done('deleteMemberStatus'),
  DELETE_GROUPMEMBER_ERROR: fail('deleteMemberStatus'),
  TRANSFORM_GROUP_START: start('transformGroupStatus'),
  TRANSFORM_GROUP_SUCCESS: done('transformGroupStatus'),
  TRANSFORM_GROUP_ERROR: fail('transformGroupStatus'),
  ADD_ADMINISTRATOR_START: start('addAdministratorStatus'),
  ADD_ADMINISTRATOR_SUCCESS: done('addAdministratorStatus'),
  ADD_ADMINISTRATOR_ERROR: fail('addAdministratorStatus'),
  DELETE_ADMINISTRATOR_START: ({ deletingAdministrators }) => ({
    deletingAdministrators,
    deleteAdministratorStatus: 'start',
  }),
  DELETE_ADMINISTRATOR_SUCCESS: action => ({
    ...done('deleteAdministratorStatus')(action),
    deletingAdministrators: null,
  }),
  DELETE_ADMINISTRATOR_ERROR: () => ({ deleteAdministratorStatus: 'error', deletingAdministrators: null }),
  STICK_CHANNEL_START: start('stickStatus'),
  STICK_CHANNEL_SUCCESS: done('stickStatus'),
  STICK_CHANNEL_ERROR: fail('stickStatus'),
  TABOO_CHANNEL_START: start('tabooStatus'),
  TABOO_CHANNEL_SUCCESS: done('tabooStatus'),
  TABOO_CHANNEL_ERROR: fail('tabooStatus'),
  MUTE_CHANNEL_SUCCESS: assign,
  CHANGE_CHANNEL_INVITE_PERMISSION_SUCCESS: assign,
  HIDE_CHANNEL_SUCCESS: ({ channelList, activeChannel }) => ({ channelList, activeChannel, focusChannel: null }),
  QUIT_GROUP_START: start('quitStatus'),
  QUIT_GROUP_SUCCESS: done('quitStatus'),
  QUIT_GROUP_ERROR: fail('quitStatus'),
  DISMISS_CHANNEL_SUCCESS: assign,
  UPDATE_CHANNELLIST_AND_ACTIVECHANNEL: assign,
  UPDATE_CHANNELLIST_ACTIVECHANNEL: assign,
  UPDATE_GROUP_CHANNEL_OWNER: assign,
};
