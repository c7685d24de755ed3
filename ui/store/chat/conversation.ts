import type { Channel, ChannelListItem, Draft, Message, MessageStateUpdate } from '../../../shared/records';
import { assign, type Cases, type RequestState } from '../slice';
import type { ListState } from './list';

/** The open conversation; its people come a moment after it. */
export type ActiveChannel = ChannelListItem &
  Partial<Pick<Channel, 'members' | 'administrators'>> & {
    /** Its announcement covers the messages. */
    noticePage?: { channelId: string; defaultValue?: string; isEditing: boolean; openTime: number };
  };

/** Whom a mention can mean; "10" with the display "all" is everybody. */
export interface MemberDisplayItem {
  id: string;
  display: string;
  name?: string | null;
  isadmin?: number | null;
  name_global?: string | null;
  pinyin?: string | null;
  update_time?: string | null;
}

export interface GroupNoticeDetail {
  /** The conversation's id. */
  channel: string;
  state: RequestState;
  announcement?: string | null;
  last_update?: string | number | null;
  /** "1" once the user has read it. */
  readState?: '0' | '1';
  error?: unknown;
}

export interface ConversationState {
  activeChannel?: ActiveChannel | null;
  /** At most 300 around the reader, oldest first. */
  msgList: readonly Message[];
  /** Nothing older than `msgList` is left to load. */
  hasOldest?: boolean;
  /** Newer ones than `msgList` holds are in the database. */
  hasNewer?: boolean;
  moreMsgLoadState?: 'unset' | RequestState;
  /**
   * Each new record takes the reader there: `top` pixels below the upper edge; without an id, to the end. One that was
   * looked for is marked for a moment.
   */
  goTo?: { id?: string; top?: number; isMarked?: boolean };
  /** The end is in view or nearly so: what comes is added there, and the reader taken to it. */
  isNearEnd?: boolean;
  /** Messages that came while the reader was further up, and the id of the first of them. */
  belowCount?: number;
  firstUnseenId?: string;
  /** Read marks that came before the server's copy of their message. */
  earlyStates?: readonly MessageStateUpdate[];
  recallingMsgIds?: readonly string[];

  draftMsg?: Draft | null;
  membersDisplay?: readonly MemberDisplayItem[];
  /** Goes into the composer as a mention. */
  atUser?: { id: string; name: string } | null;
  groupNoticeDetail?: GroupNoticeDetail;

  /** The message whose replies are shown, and these. */
  originMsgId?: string;
  commentList?: readonly Message[];
  /** The newest of them comes into view. */
  isCommentEndShown?: boolean;

  isSelecting?: boolean;
  selectedMsgs?: readonly Message[];
  /** A reply is among the selected. */
  hasSelectedReply?: boolean;
}

/** What a push may change of the messages that are held. */
export type ChangedMessages = Pick<
  ConversationState,
  'msgList' | 'hasOldest' | 'hasNewer' | 'goTo' | 'belowCount' | 'firstUnseenId' | 'earlyStates'
>;

type State = ConversationState & Pick<ListState, 'channelList' | 'focusChannel'>;
type Messages = Pick<State, 'msgList'>;

export interface ConversationActions {
  OPEN_CHANNEL: { activeChannel: ActiveChannel; draftMsg?: Draft | null };
  /** The first messages of the conversation that was opened. */
  LOAD_FIRST_MSGS: Messages & Pick<State, 'hasOldest' | 'hasNewer' | 'goTo'> & Partial<Pick<State, 'channelList'>>;
  /** The messages that were missed are in the database now; some belong among the ones shown. */
  LOAD_MISSED_MSGS: Messages & { hasNewer: true } & Pick<State, 'firstUnseenId'>;
  /** Older messages are being loaded. */
  LOAD_MORE_MSGS_START: { loadState: 'start' };
  LOAD_MORE_MSGS_SUCCESS: Messages & { loadState: 'success' } & Pick<State, 'hasOldest' | 'hasNewer'>;
  LOAD_NO_MORE_MSGS: { loadState: 'success' };
  LOAD_MORE_MSGS_ERROR: { loadState: 'error' };
  LOAD_MSGS_AROUND: Messages & Pick<State, 'hasOldest' | 'hasNewer' | 'goTo'>;
  GO_TO_MSG: Required<Pick<State, 'goTo'>>;
  UPDATE_MSGS: Messages & Pick<State, 'hasOldest' | 'hasNewer' | 'earlyStates'>;
  SHOW_OWN_MSG: Messages & Pick<State, 'goTo'>;
  UPDATE_SENT_MSG: Messages & Pick<State, 'earlyStates'>;
  UPDATE_RECALLING_MSGS: { list: readonly string[] };
  COUNT_BELOW: { belowCount: number };
  HIDE_BOTTOM_NOTICE: object;
  /** The reader has come to the end, or left it. */
  SCROLL_CHAT: { isNearEnd: boolean };
  /** All that the chat server told in one go. */
  TAKE_PUSHES: ChangedMessages;

  LOAD_MEMBERS: Required<Pick<State, 'membersDisplay'>>;
  UPDATE_DRAFT: { draftMsg: Draft };
  CLEAR_DRAFT: { draftMsg: null } & Pick<State, 'activeChannel' | 'channelList'>;
  MENTION_USER: { user: { id: string; name: string } };
  END_MENTION_USER: object;
  LOAD_GROUP_NOTICE: { groupNoticeDetail: GroupNoticeDetail };
  OPEN_GROUP_NOTICE_PAGE: { activeChannel: ActiveChannel };
  CLOSE_GROUP_NOTICE_PAGE: { activeChannel: ActiveChannel };

  LOAD_COMMENTS: Required<Pick<State, 'originMsgId' | 'commentList'>>;
  /** A reply was written, or one that was never sent is gone. */
  UPDATE_COMMENTS: Pick<State, 'commentList' | 'isCommentEndShown'>;

  /** When the mode ends the other fields are cleared. */
  CHANGE_SELECTION_MODE: Pick<State, 'isSelecting' | 'selectedMsgs' | 'hasSelectedReply'>;
  SELECT_MSGS: Required<Pick<State, 'selectedMsgs' | 'hasSelectedReply'>>;
}

const loadState = ({ loadState }: { loadState: RequestState }) => ({ moreMsgLoadState: loadState });

export const conversationCases: Cases<State, ConversationActions> = {
  OPEN_CHANNEL: ({ activeChannel, draftMsg }) => ({
    activeChannel,
    draftMsg,
    msgList: [],
    hasOldest: false,
    hasNewer: false,
    moreMsgLoadState: 'unset',
    goTo: undefined,
    isNearEnd: true,
    belowCount: 0,
    firstUnseenId: undefined,
    earlyStates: undefined,
    membersDisplay: [],
    focusChannel: null,
    isSelecting: false,
    selectedMsgs: [],
  }),
  LOAD_FIRST_MSGS: assign,
  LOAD_MISSED_MSGS: assign,
  LOAD_MORE_MSGS_START: loadState,
  LOAD_MORE_MSGS_SUCCESS: ({ loadState, msgList, hasOldest, hasNewer }) => ({
    moreMsgLoadState: loadState,
    msgList,
    hasOldest,
    hasNewer,
  }),
  LOAD_NO_MORE_MSGS: loadState,
  LOAD_MORE_MSGS_ERROR: loadState,
  LOAD_MSGS_AROUND: assign,
  GO_TO_MSG: assign,
  UPDATE_MSGS: assign,
  SHOW_OWN_MSG: assign,
  UPDATE_SENT_MSG: assign,
  UPDATE_RECALLING_MSGS: ({ list }) => ({ recallingMsgIds: list }),
  COUNT_BELOW: assign,
  HIDE_BOTTOM_NOTICE: () => ({ belowCount: 0, firstUnseenId: undefined }),
  SCROLL_CHAT: assign,
  TAKE_PUSHES: assign,

  LOAD_MEMBERS: assign,
  UPDATE_DRAFT: assign,
  CLEAR_DRAFT: assign,
  MENTION_USER: ({ user }) => ({ atUser: user }),
  END_MENTION_USER: () => ({ atUser: null }),
  LOAD_GROUP_NOTICE: assign,
  OPEN_GROUP_NOTICE_PAGE: assign,
  CLOSE_GROUP_NOTICE_PAGE: assign,

  LOAD_COMMENTS: ({ originMsgId, commentList }) => ({ originMsgId, commentList, isCommentEndShown: true }),
  UPDATE_COMMENTS: ({ commentList, isCommentEndShown }) => ({ commentList, isCommentEndShown }),

  CHANGE_SELECTION_MODE: ({ isSelecting, selectedMsgs, hasSelectedReply }) => ({
    isSelecting,
    selectedMsgs,
    hasSelectedReply,
  }),
  SELECT_MSGS: assign,
};
