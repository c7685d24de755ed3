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
  /** Makes an endpoint, or each of them ("*"), fail, wait or keep silent: misbehave('POST /client', { status: 401, times: 1 }). */
  misbehave(endpoint: string, fault: Fault): Promise<void>;
  /** Ends all misbehaviour, a refused link too. */
  behave(): Promise<void>;
  /** The calls that came in so far, those of one endpoint or all. */
  calls(endpoint?: string): Promise<CallRecord[]>;
}

export interface SignInControl {
  /** The code that went to a phone by SMS; null when none is valid. */
  smsCode(phone: string): Promise<string | null>;
  /** Somebody scans the newest QR code and confirms, or lets it expire. */
  moveQrCode(state: QrState, who?: string): Promise<void>;
  /** Locks or unlocks an account, lets its password expire, takes SMS codes from it. */
  setAccount(who: string, changes: Partial<Account>): Promise<void>;
  /** Access tokens given so far are refused from now on; refreshing goes on. */
  expireTokens(): Promise<void>;
  /** A person's tokens are refused for good, the refresh tokens too. */
  endSessions(who: string): Promise<void>;
  /** The lifetime that new tokens are given. */
  setTokenLife(ms: number): Promise<void>;
  setDeviceState(who: string, udid: string, state: DeviceState): Promise<void>;
  /** How devices are registered, and whose new ones have to be: anybody else's are usable at once. */
  setDeviceRules(rules: Partial<House['devices']['rules']>, mustRegister?: string[]): Promise<void>;
}

export interface LinkControl {
  /** Cuts a person's chat links without a word; the client may connect again at once. */
  cutLink(who: string): Promise<void>;
  /**
   * Cuts the links of a person, or of everybody (null), and lets none in for so long, as if the server were down. With a
   * text, it is up and refuses by that error: "401 - Invalid identity credential" is the one for a refused token.
   */
  refuseLink(who: string | null, ms: number, text?: string): Promise<void>;
  /**
   * All servers are far away, or the line to them is slow, for connections that are opened from now on; {} ends it:
   * setLine({ delayMs: 3000 }).
   */
  setLine(line: Line): Promise<void>;
  /** A person's links stay open and dead, as after sleep: nothing is read or answered any more. A new link works. */
  freezeLink(who: string): Promise<void>;
  /** Sends any event on a person's links: tellLink('wei.dong', 'status', { code: 401 }). */
  tellLink(who: string, event: string, ...data: unknown[]): Promise<void>;
  /** Pushes to a person wait from now on, and come late, in their order, when released. */
  holdPushes(who: string): Promise<void>;
  releasePushes(who: string): Promise<void>;
  /** Whether a sender sees the own message before or after the reply, or not at all. */
  setEcho(echo: Conversations['settings']['echo']): Promise<void>;
}

type Written = ReturnType<Conversations['describeMessage']>;
type Listed = ReturnType<Conversations['describe']>;

/** What somebody does to a group, in the order given. */
export interface GroupChanges {
  name?: string;
  add?: string[];
  remove?: string[];
  /** Comes in by the QR code that this member shared. */
  joinBy?: string;
  leave?: true;
  owner?: string;
  addAdministrators?: string[];
  removeAdministrators?: string[];
  silent?: boolean;
  onlyAdministratorsInvite?: boolean;
  /** Sets the group's announcement and writes it into the group; an empty one only clears it. */
  announcement?: string;
  dismiss?: true;
}

export interface ConversationControl {
  /** A person's conversations as the chat server lists them. */
  conversations(who: string, enterprise?: string): Promise<Listed[]>;
  /** The newest messages of a conversation, oldest first, whispers too. */
  messages(channel: string, limit?: number): Promise<Written[]>;
  /** Somebody writes a text, or any other message; `readers` alone see a whisper. Bots write too. Answers the message. */
  write(who: string, channel: string, message: string | Content, readers?: string[]): Promise<Written>;
  /** Somebody writes one message of each kind and form that there is, the rare ones too. */
  writeEach(who: string, channel: string): Promise<void>;
  /** The same in the form of older servers, which the link brings as the event "message". */
  writeEachInOldForm(who: string, channel: string): Promise<void>;
  recall(who: string, message: string): Promise<void>;
  read(who: string, channel: string): Promise<void>;
  /** Pushes a message once more. */
  pushAgain(message: string): Promise<void>;
  /** Somebody writes many messages, as fast as the members' clients take them; answers how long it took. */
  flood(who: string, channel: string, count: number): Promise<number>;
  /**
   * Others write to a person, in turn in several conversations: `contents` one after the other, else numbered texts.
   * `days` spreads the dates over the days before now; `perSecond` takes the time that it takes. "varied" contents are
   * of every kind, as the history's are.
   */
  floodPerson(
    who: string,
    count: number,
    options?: { conversations?: number; days?: number; contents?: (string | Content)[] | 'varied'; perSecond?: number },
  ): Promise<number>;
  /** Others have talked with a person for weeks: `count` more groups with so many messages in each. Answers their ids. */
  addConversations(who: string, count: number, options?: { messages?: number; days?: number }): Promise<string[]>;
  /** The colleagues who read and answer by themselves. */
  turnColleagues(isOn: boolean): Promise<void>;

  /** Somebody makes a group with others; answers its id. */
  createGroup(who: string, members: string[], name: string): Promise<string>;
  /** Somebody changes a group: changeGroup('wei.dong', 'c12', { name: 'Tour', add: ['1000009'] }). */
  changeGroup(who: string, channel: string, changes: GroupChanges): Promise<void>;
}

export interface FileControl {
  /** Puts a file into a conversation, as if it had been uploaded; `size` is that of a picture or text. */
  addFile(channel: string, name: string, size?: number): Promise<{ name: string; size: number; media: string }>;
  /** The kind that the next grants name, and how the storage behaves: `StorageSettings` has all of it; null ends one. */
  setStorage(changes: { [Name in keyof StorageSettings]?: StorageSettings[Name] | null }): Promise<void>;
  /** The object storage refuses all credentials given so far. */
  expireCredentials(): Promise<void>;
}

export interface DriveControl {
  /** A person's volumes on the drive, by name. */
  volumes(who: string): Promise<Record<string, string>>;
  /**
   * Somebody changes what lies in a volume, as far as they may: changeDrive('wei.dong', 'v1', { add: '/a/new.pdf' }).
   * Paths to add that end with a slash are folders; `rename` names old paths and new names; `total` sets the room.
   */
  changeDrive(
    who: string,
    volume: string,
    changes: { add?: string; rename?: Record<string, string>; remove?: string; total?: number },
  ): Promise<void>;
}

export interface PeopleControl {
  /** Changes people's places in the directory, or takes people out of it; the next sync brings it. */
  changeDirectory(
    changes: { office?: Record<string, string>; move?: Record<string, string>; remove?: string[] },
    enterprise?: string,
  ): Promise<void>;
  /** Gives a person another picture; the next sync brings it. */
  changePicture(who: string): Promise<void>;
}

export interface EnterpriseControl {
  /** Sets a person's unread count of an app. */
  setBadge(who: string, app: string, count: number, enterprise?: string): Promise<void>;
  /** Replaces parts of what an enterprise is set up with: switches, tabs, who sees whom. */
  setUp(
    changes: Partial<Pick<Enterprise, 'config' | 'clientConfig' | 'tabs' | 'visibility'>>,
    enterprise?: string,
  ): Promise<void>;
  /** What the version check answers; without one, clients are up to date. */
  offerVersion(version?: House['newVersion']): Promise<void>;
  /**
   * Puts a release into the update feed and offers it: a small one made here, with a flaw if wanted, or what the release
   * command made into a folder. `setStorage` makes its download slow or breaks it off.
   */
  publishRelease(release: ReleaseOptions | string): Promise<void>;
}
