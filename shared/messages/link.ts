import type {
  AppBadgeData,
  ChatEnvelope,
  ClientCommand,
  LinkState,
  Message,
  MessageStateUpdate,
  SocketReply,
  SocketRequest,
} from '../records';

/** The link to the chat server. */
export type LinkMessages = {
  tells: {
    ws_reconnect: { isUserReconnect: boolean };
    /** Answered with "client_network_status_changed". */
    check_network_status: undefined;
    /** Fetches the single-sign-on addresses again when that failed the last time. */
    checkSetQuickAuthFilter: undefined;
  };
  calls: {
    /** A question to the chat server. */
    ws_query: { data: SocketRequest; answer: SocketReply };
    /** A change or an acknowledgement at the chat server. */
    ws_send: { data: SocketRequest; answer: SocketReply };
    ws_get_status: { answer: LinkState };
    /** The first address of a host, or a text that there is none; `err` is the resolver's reason. */
    get_dns_lookup: { data: { domainName: string }; answer: { err?: string; address: string; family?: number } };
    get_client_id: { answer: { clientId: string } };
    /** Nothing before the first sign-in. */
    getSavePathRequest: { answer: { defaultSavePath: string } };
  };
  callsNow: object;
  events: {
    ws_status: LinkState;
    client_network_status_changed: { isNetworkAvailable: boolean };
    /** A server refused the token that the back end holds: the page renews it. */
    token_expired: undefined;
    /** A new message. */
    'ravo.chat': Message;
    /** A new message of an older server. */
    message: Message;
    /** Either of them once more, while the main window isn't focused. */
    notification: Message;
    updateViewAfterSend: MessageStateUpdate;
    /** Comes after the command was applied to the store. */
    'command.client': ChatEnvelope<ClientCommand>;
    'command.client.backlog': ChatEnvelope<ChatEnvelope<ClientCommand>[]>;
    'command.client.silent': { channelId: string; silent: boolean };
    'group.dismiss': { channelId: string };
    group_add_admin: { cid: string; list: string[] };
    group_delete_admin: { cid: string; list: string[] };
    group_name_changed: { cid: string; name: string };
    group_owner_changed: { cid: string; owner: string };
    group_member_admin_invite_changed: { cid: string; admin_invite_only: boolean };
    /** Ids of the conversations that were read on another device. */
    change_channel_read_state: string[];
    'update-badge-from-socket': AppBadgeData;
    /** The server refused a message: the conversation is muted, or words are forbidden. */
    silentOrSensitiveErrorNotice: SocketReply;
  };
};

/** Pictures and other files that the back end keeps for the pages. */
export type PictureMessages = {
  tells: object;
  calls: {
    /** Keeps a picture in the user's cache, in the folder `typePath` of it; answers its "file:///" address or null. */
    download: { data: { url: string; typePath?: string }; answer: string | null };
    /** Writes a picture, given as a data URL, among the user's own files; `path` is its name. */
    saveTempImage: {
      data: { stream: string; path: string };
      answer: { file: { path: string; size: number; name: string; type: 'image' } } | null;
    };
    /** Where a conversation's picture or recording lies on this machine, which fetches it once. Fails where it can't be had. */
    'chat-media': { data: { channel: string; media: string }; answer: string };
    /** Where a video's cover lies; `address` takes its bytes while there is none. */
    'video-cover': { data: { channel: string; name: string }; answer: { path: string; address?: string } };
    /** For a file that has no place on disk: where the page posts its bytes, and where they lie afterwards. */
    'expect-file': { data: { name: string }; answer: { path: string; address: string } };
    /** Makes a folder with those above it; answers nothing where it is there already. */
    mkdirSync: { data: { dir: string }; answer: { code: 1 } | { code: -2; msg: string } };
  };
  callsNow: object;
  events: object;
};
