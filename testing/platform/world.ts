import type { AppBadgeData, MainTabMenus } from '../../shared/records';

/**
 * Everything that the servers read and change. Ids are texts here; the answers have them in the form that callers
 * expect.
 */
export interface World {
  enterprises: Enterprise[];
  people: Map<string, Person>;
  /** The time, which is later at each call. So a change after an answer always counts as later than the answer. */
  now(): number;
  newId(kind: string): string;
  /** Called after the start: new ids then differ from those of earlier runs, which clients may have stored. */
  begin(): void;
}

export interface Person {
  id: string;
  /** The account name. */
  code: string;
  surname: string;
  givenName: string;
  name: string;
  nameGlobal: string;
  pinyin: string;
  phone: string;
  mail: string;
  /** The seed for the person's picture; empty for people without one. */
  picture: string;
  enterprises: Enterprise[];
}

export interface Enterprise {
  id: string;
  name: string;
  /** The code that people type to bind the client to the enterprise's own passport. */
  code: string;
  mailDomain: string;
  hasDrive: boolean;
  orgs: Map<string, Org>;
  rootId: string;
  positions: Map<string, Position>;
  /** People and departments that were removed from the directory, and when. */
  gone: { people: Map<string, number>; orgs: Map<string, number> };
  channels: Map<string, Channel>;
  messages: Map<string, Message>;
  services: Service[];
  bots: Bot[];
  /** What each member has on the servers; see `deskOf`. */
  desks: Map<string, Desk>;
  /** The enterprise's settings, in the form in which they are sent. */
  config: Record<string, unknown>;
  clientConfig: Record<string, number>;
  tabs: MainTabMenus;
  visibility: { mainRule: 0 | 1 | 3; objectType: 1 | 2; orgsList: string[]; changedAt: number };
}

/** What a member has on the servers. */
export interface Desk {
  favorites: { id: string; type: string; source: string; content: string; time: number }[];
  /** Ids of the chosen apps, in their order. */
  commonApps: unknown[];
  /** Unread counts by app id. */
  badges: Record<string, number>;
  triesNewVersions: boolean;
}
export function deskOf({ desks }: Enterprise, { id }: { id: string }) {
  let desk = desks.get(id);
  if (!desk) desks.set(id, (desk = { favorites: [], commonApps: [], badges: {}, triesNewVersions: false }));
  return desk;
}

export const badgesOf = ({ badges }: Desk): AppBadgeData => ({
  'com.norvale.tilo.app-store': {
    total: Object.values(badges).reduce((total, count) => total + count, 0),
    detail: badges,
  },
});

export type ChannelType = 'DIRECT' | 'GROUP' | 'SERVICE' | 'CAST' | 'FILE_TRANSFER';

export interface Channel {
  id: string;
  enterprise: Enterprise;
  type: ChannelType;
  /** A group's name, or the id of the bot behind a "SERVICE" or "CAST" conversation. */
  name: string;
  owner: string;
  members: Set<string>;
  administrators: Set<string>;
  serviceId?: string;
  /** Whether readers can write; called `input` in the answers. */
  takesInput: boolean;
  isSilent: boolean;
  onlyAdminsInvite: boolean;
  announcement?: { text: string; at: number };
  createdAt: number;
  updatedAt: number;
  messages: Message[];
  /** By the paths in the messages. */
  files: Map<string, StoredFile>;
  /** Members without an entry in `views` have read all messages up to this `place`. */
  readBefore: number;
  /** What each member has set, and how far they have read. */
  views: Map<string, { stick: boolean; dnd: boolean; hide: boolean; readUpTo: number }>;
}

export interface StoredFile {
  name: string;
  size: number;
  type: string;
  /** The name of the object in the storage. */
  object: string;
}

export interface Message {
  id: string;
  /** When the server got it, in milliseconds and never twice the same. Clients fetch missed messages in this order. */
  place: number;
  type: string;
  channel: Channel;
  /** A person's or a bot's id. */
  from: string;
  /** The date that is shown. */
  at: number;
  content: Record<string, unknown>;
  /** The only people who may read it; undefined if all may. */
  readers?: Set<string>;
  isRecalled?: boolean;
}

/** A service account that people can follow. Each follower has a conversation with it. */
export interface Service {
  id: string;
  name: string;
  description: string;
  botId: string;
  /** The conversation of the staff who answer for it. */
  group: string;
}

export interface Bot {
  id: string;
  name: string;
  avatar: string;
}

export interface Org {
  id: string;
  name: string;
  nameGlobal: string;
  pinyin: string;
  parentId: string;
  /** 0 is the company itself. */
  level: number;
  sortOrder: number;
  changedAt: number;
}

/** A person's place in one enterprise. */
export interface Position {
  person: Person;
  orgId: string;
  /** Further departments besides the main one. */
  otherOrgIds: string[];
  office: string;
  tel: string;
  sortOrder: number;
  /** YYYYMMDD */
  joinTime: string;
  changedAt: number;
}

/** Finds a person by account name, phone number or mail address. Each enterprise has its own mail domain. */
export function findPerson(world: World, login: string) {
  const [name, domain] = login.split('@');
  for (const person of world.people.values())
    if (
      domain
        ? person.code === name && person.enterprises.some(({ mailDomain }) => mailDomain === domain)
        : [person.code, person.phone].includes(login)
    )
      return person;
}
