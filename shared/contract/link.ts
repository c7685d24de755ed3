import type {
  AppBadgeData,
  ChatEnvelope,
  ClientCommand,
  LinkState,
  Message,
  MessageStateUpdate,
  ReadEnvelope,
  SocketReply,
  SocketRequest,
} from '../records';

/** The link to the chat server. */
export type LinkContract = {
  tells: {
    reconnect: { isUserReconnect: boolean };
    /** The answer comes as "networkChecked". */
    checkNetwork: undefined;
    /** Fetches the addresses for single sign-on again, if that failed the last time. */
    checkSetQuickAuthFilter: undefined;
  };
  calls: {
    /** Asks the chat server for something. */
    queryChat: { data: SocketRequest; answer: SocketReply };
    /** Changes something at the chat server, or acknowledges a command. */
    sendToChat: { data: SocketRequest; answer: SocketReply };
    linkState: { answer: LinkState };
    clientId: { answer: { clientId: string } };
    /** Undefined before the first sign-in. */
    savePath: { answer: { defaultSavePath: string } };

    // No page of this program sends these.
    /** The first address of a host, or a text that says there is none; `err` is the reason. */
    lookUpHost: { data: { domainName: string }; answer: { err?: string; address: string; family?: number } };
  };
  callsNow: object;
  events: {
    linkChanged: LinkState;
    networkChecked: { isNetworkAvailable: boolean };
    /** A server has refused the back end's token: the page has to renew it. */
    tokenExpired: undefined;
    newMessage: Message;
    messageStates: MessageStateUpdate;
    /** Sent after the command was applied to the store. */
    command: ReadEnvelope<ClientCommand>;
    commandBacklog: ReadEnvelope<ChatEnvelope<ClientCommand>[]>;
    /** The ids of messages that were recalled, told to all windows, since each may show them. */
    recalled: string[];
    groupDismissed: { channelId: string; by?: string };
    adminsAdded: { cid: string; list: string[] };
    adminsRemoved: { cid: string; list: string[] };
    appBadges: AppBadgeData;
    /** The server has refused a message, because the conversation is muted or the text contains forbidden words. */
    messageRefused: SocketReply;

    // No page of this program hears this.
    /** A new message of either kind, sent once more while the main window isn't focused. */
    notification: Message;
  };
};

/** Pictures and other files that the back end keeps for the pages. */
export type PictureContract = {
  tells: object;
  calls: {
    /** Stores a picture in the user's cache, in the subfolder `typePath`. Answers its "file:///" address, or null. */
    keepPicture: { data: { url: string; typePath?: string }; answer: string | null };
    /**
     * The path of a conversation's picture or recording, which is downloaded the first time. Fails if that isn't
     * possible.
     */
    chatMedia: { data: { channel: string; media: string }; answer: string };
    /** The path of a video's cover. If there is no such file yet, the page can post the cover to `address`. */
    videoCover: { data: { channel: string; name: string }; answer: { path: string; address?: string } };
    /**
     * For a file that isn't on disk yet: the page posts its bytes to `address`, and then they are in the file at
     * `path`.
     */
    expectFile: { data: { name: string }; answer: { path: string; address: string } };

    // No page of this program sends these.
    /** Stores a picture from a data URL under the name `path`, among the files that the user sends. */
    saveTempImage: {
      data: { stream: string; path: string };
      answer: { file: { path: string; size: number; name: string; type: 'image' } } | null;
    };
    /** Creates a folder and those above it. Undefined if it exists already. */
    mkdirSync: { data: { dir: string }; answer: { code: 1 } | { code: -2; msg: string } };
  };
  callsNow: object;
  events: object;
};
