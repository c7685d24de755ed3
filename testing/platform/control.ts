import type { Account, QrState } from './accounts';
import type { Content, Conversations } from './conversations';
import type { DeviceState } from './devices';
import type { CallRecord, Fault } from './dispatcher';
import type { House } from './house';
import type { Line } from './line';
import type { ReleaseOptions } from './releases';
import type { StorageSettings } from './storage';
import type { Enterprise } from './world';

/**
 * What a test or a person may do to the platform from outside. Arguments and answers are plain JSON, so the same calls
 * work from another process and by hand, each by its name with the list of its arguments:
 *
 *     curl --json '["wei.dong", "c12", "hello"]' ADDRESS/write
 *
 * People are named by account name, phone, mail address or id, bots and conversations by id, and enterprises too;
 * without one, the first enterprise is meant.
 */
export type Control = CallControl &
  SignInControl &
  LinkControl &
  ConversationControl &
  FileControl &
  DriveControl &
  PeopleControl &
  EnterpriseControl;

export interface CallControl {
  /**
   * Makes an endpoint, or all of them ("*"), fail, delay its answer or not answer:
   * misbehave('POST /client', { status: 401, times: 1 }).
   */
  misbehave(endpoint: string, fault: Fault): Promise<void>;
  /** Ends all faults, also refused links. */
  behave(): Promise<void>;
  /** The calls that came in so far, those of one endpoint or all. */
  calls(endpoint?: string): Promise<CallRecord[]>;
}

export interface SignInControl {
  /** The code that was sent to a phone by SMS; null if none is valid. */
  smsCode(phone: string): Promise<string | null>;
  /** Somebody scans the newest QR code and confirms, or lets it expire. */
  moveQrCode(state: QrState, who?: string): Promise<void>;
  /** Locks or unlocks an account, lets its password expire, takes SMS codes from it. */
  setAccount(who: string, changes: Partial<Account>): Promise<void>;
  /** Refuses all access tokens given so far. They can still be refreshed. */
  expireTokens(): Promise<void>;
  /** Refuses all tokens of a person, also the refresh tokens. */
  endSessions(who: string): Promise<void>;
  /** The lifetime that new tokens are given. */
  setTokenLife(ms: number): Promise<void>;
  setDeviceState(who: string, udid: string, state: DeviceState): Promise<void>;
  /** Sets how devices are registered, and whose new ones have to be. Other people's devices can be used at once. */
  setDeviceRules(rules: Partial<House['devices']['rules']>, mustRegister?: string[]): Promise<void>;
}

export interface LinkControl {
  /** Breaks a person's chat links without closing them properly. The client may connect again at once. */
  cutLink(who: string): Promise<void>;
  /**
   * Breaks the links of a person, or of everybody (null), and refuses new ones for this time. Without a text it looks
   * as if the server were down. With a text the server refuses with this error: "401 - Invalid identity credential" is
   * the one for a refused token.
   */
  refuseLink(who: string | null, ms: number, text?: string): Promise<void>;
  /**
   * Makes the way to all servers longer or slower, for connections that are opened from now on; {} ends that:
   * setLine({ delayMs: 3000 }).
   */
  setLine(line: Line): Promise<void>;
  /** Leaves a person's links open but dead, as after sleep: nothing is read or answered any more. A new link works. */
  freezeLink(who: string): Promise<void>;
  /** Sends any event on a person's links: tellLink('wei.dong', 'status', { code: 401 }). */
  tellLink(who: string, event: string, ...data: unknown[]): Promise<void>;
  /** Holds back all pushes to a person. `releasePushes` sends them, in their order. */
  holdPushes(who: string): Promise<void>;
  releasePushes(who: string): Promise<void>;
  /** Whether senders get their own message by push before the reply, after it, or not at all. */
  setEcho(echo: Conversations['settings']['echo']): Promise<void>;
}

type Written = ReturnType<Conversations['describeMessage']>;
type Listed = ReturnType<Conversations['describe']>;

/** What somebody does to a group, in this order. */
export interface GroupChanges {
  name?: string;
  add?: string[];
  remove?: string[];
  /** Lets the person join by the QR code that this member has shared. */
  joinBy?: string;
  leave?: true;
  owner?: string;
  addAdministrators?: string[];
  removeAdministrators?: string[];
  silent?: boolean;
  onlyAdministratorsInvite?: boolean;
  /** Sets the group's announcement and posts it in the group; an empty one only removes it. */
  announcement?: string;
  dismiss?: true;
}

export interface ConversationControl {
  /** A person's conversations in the form of the chat server. */
  conversations(who: string, enterprise?: string): Promise<Listed[]>;
  /** The newest messages of a conversation, oldest first, also those that only some people may read. */
  messages(channel: string, limit?: number): Promise<Written[]>;
  /**
   * Somebody, or a bot, writes a text or any other message, and the stored message is answered. If `readers` are given,
   * only they may read it.
   */
  write(who: string, channel: string, message: string | Content, readers?: string[]): Promise<Written>;
  /** Somebody writes one message of each kind and form, also the rare ones. */
  writeEach(who: string, channel: string): Promise<void>;
  /** The same in the form of older servers, which arrives as the event "message". */
  writeEachInOldForm(who: string, channel: string): Promise<void>;
  recall(who: string, message: string): Promise<void>;
  read(who: string, channel: string): Promise<void>;
  /** Pushes a message once more. */
  pushAgain(message: string): Promise<void>;
  /** Somebody writes many messages, as fast as the members' clients receive them. Answers how long it took. */
  flood(who: string, channel: string, count: number): Promise<number>;
  /**
   * Other people write to a person, alternating between several conversations: `contents` one after the other, or
   * numbered texts. `days` spreads their dates over the days before now, `perSecond` limits the speed. "varied"
   * contents are of every kind, as in the history.
   */
  floodPerson(
    who: string,
    count: number,
    options?: { conversations?: number; days?: number; contents?: (string | Content)[] | 'varied'; perSecond?: number },
  ): Promise<number>;
  /**
   * Adds groups in which others have talked with a person for weeks: `count` groups with so many messages each. Answers
   * their ids.
   */
  addConversations(who: string, count: number, options?: { messages?: number; days?: number }): Promise<string[]>;
  /** Starts or stops the colleagues who read and answer by themselves. */
  turnColleagues(isOn: boolean): Promise<void>;

  /** Somebody makes a group with others; answers its id. */
  createGroup(who: string, members: string[], name: string): Promise<string>;
  /** Somebody changes a group: changeGroup('wei.dong', 'c12', { name: 'Tour', add: ['1000009'] }). */
  changeGroup(who: string, channel: string, changes: GroupChanges): Promise<void>;
}

export interface FileControl {
  /** Adds a file to a conversation, as if it had been uploaded; `size` is that of a picture or text. */
  addFile(channel: string, name: string, size?: number): Promise<{ name: string; size: number; media: string }>;
  /**
   * Sets the kind of storage for the next uploads and downloads, and its faults: see `StorageSettings`. Null ends a
   * setting.
   */
  setStorage(changes: { [Name in keyof StorageSettings]?: StorageSettings[Name] | null }): Promise<void>;
  /** Makes the object storage refuse all credentials given so far. */
  expireCredentials(): Promise<void>;
}

export interface DriveControl {
  /** A person's volumes on the drive, by name. */
  volumes(who: string): Promise<Record<string, string>>;
  /**
   * Somebody changes the content of a volume, within their rights:
   * changeDrive('wei.dong', 'v1', { add: '/a/new.pdf' }). Paths to add that end with a slash are folders; `rename` has
   * old paths and new names; `total` sets the volume's size.
   */
  changeDrive(
    who: string,
    volume: string,
    changes: { add?: string; rename?: Record<string, string>; remove?: string; total?: number },
  ): Promise<void>;
}

export interface PeopleControl {
  /**
   * Changes people's places in the directory, or removes people from it. Clients see it after their next
   * synchronisation.
   */
  changeDirectory(
    changes: { office?: Record<string, string>; move?: Record<string, string>; remove?: string[] },
    enterprise?: string,
  ): Promise<void>;
  /** Gives a person another picture. Clients see it after their next synchronisation. */
  changePicture(who: string): Promise<void>;
}

export interface EnterpriseControl {
  /** Sets a person's unread count of an app. */
  setBadge(who: string, app: string, count: number, enterprise?: string): Promise<void>;
  /** Replaces parts of an enterprise's settings: switches, tabs, and who may see whom. */
  setUp(
    changes: Partial<Pick<Enterprise, 'config' | 'clientConfig' | 'tabs' | 'visibility'>>,
    enterprise?: string,
  ): Promise<void>;
  /** Sets the answer of the version check. Without a version, clients are up to date. */
  offerVersion(version?: House['newVersion']): Promise<void>;
  /**
   * Puts a release into the update feed and offers it: either a small one that is made here, with a flaw if wanted, or
   * the folder that the release command has made. `setStorage` can slow down or break its download.
   */
  publishRelease(release: ReleaseOptions | string): Promise<void>;
}
