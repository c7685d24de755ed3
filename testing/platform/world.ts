import type { AppBadgeData, MainTabMenus, SysConfig } from '../../shared/records';

/** Everything that the servers read and change. Ids are texts in here; the answers give them as the callers expect. */
export interface World {
  enterprises: Enterprise[];
  people: Map<string, Person>;
  /** Never the same twice, and never behind an earlier one: what was changed after an answer counts as later than it. */
  now(): number;
  newId(kind: string): string;
  /** From now on new ids differ from those of earlier runs, which clients may have stored. */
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
  /** What the person's picture is drawn from; empty without one. */
  picture: string;
  enterprises: Enterprise[];
}

export interface Enterprise {
  id: string;
  name: string;
  /** Typed by who binds the client to the enterprise's own passport. */
  code: string;
  mailDomain: string;
  hasDrive: boolean;
  orgs: Map<string, Org>;
  rootId: string;
  positions: Map<string, Position>;
  /** Who or what has left the directory, and when. */
  gone: { people: Map<string, number>; orgs: Map<string, number> };
  channels: Map<string, Channel>;
  messages: Map<string, Message>;
  services: Service[];
  bots: Bot[];
  /** What its members have for themselves; see `deskOf`. */
  desks: Map<string, Desk>;
  /** The answers that only tell how the enterprise is set up, in the form in which they are sent. */
  config: SysConfig;
  clientConfig: Record<string, number>;
  tabs: MainTabMenus;
  visibility: { mainRule: 0 | 1 | 3; objectType: 1 | 2; orgsList: string[]; changedAt: number };
}

/** What a member keeps on the servers. */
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
  /** Whether readers may write: `input` on the wire. */
  takesInput: boolean;
  isSilent: boolean;
  onlyAdminsInvite: boolean;
  announcement?: { text: string; at: number };
  createdAt: number;
  updatedAt: number;
  messages: Message[];
  /** By the paths that messages name. */
  files: Map<string, StoredFile>;
  /** The place up to which members without a view of their own have read. */
  readBefore: number;
  /** Each member's own side of it. */
  views: Map<string, { stick: boolean; dnd: boolean; hide: boolean; readUpTo: number }>;
}

export interface StoredFile {
  name: string;
  size: number;
  type: string;
  /** Under which the object storage holds the bytes. */
  object: string;
}

export interface Message {
  id: string;
  /** When the server got it, in ms and never the same twice: the order in which clients catch up. */
  place: number;
  type: string;
  channel: Channel;
  /** A person's or a bot's id. */
  from: string;
  /** The date that it shows. */
  at: number;
  content: Record<string, unknown>;
  /** Who alone may read it. */
  readers?: Set<string>;
  isRecalled?: boolean;
}

/** An account that people follow; each follower has a conversation with it. */
export interface Service {
  id: string;
  name: string;
  description: string;
  botId: string;
  /** The conversation of those who answer for it. */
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
  /** 0 at the top, the company itself. */
  level: number;
  sortOrder: number;
  changedAt: number;
}

/** A person's place in one enterprise. */
export interface Position {
  person: Person;
  orgId: string;
  /** Departments beside the main one. */
  otherOrgIds: string[];
  office: string;
  tel: string;
  sortOrder: number;
  /** YYYYMMDD */
  joinTime: string;
  changedAt: number;
}

/** By account name, phone number or mail address; each enterprise has a domain for its members' addresses. */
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
