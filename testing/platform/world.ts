/** Everything that the servers read and change. Ids are texts in here; the answers give them as the callers expect. */
export interface World {
  enterprises: Enterprise[];
  people: Map<string, Person>;
  /** Never the same twice, and never behind an earlier one: what was changed after an answer counts as later than it. */
  now(): number;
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
  hasPicture: boolean;
  enterprises: Enterprise[];
}

export interface Enterprise {
  id: string;
  name: string;
  /** Typed by who binds the client to the enterprise's own passport. */
  code: string;
  mailDomain: string;
  orgs: Map<string, Org>;
  rootId: string;
  positions: Map<string, Position>;
  /** Who or what has left the directory, and when. */
  gone: { people: Map<string, number>; orgs: Map<string, number> };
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

export const findPerson = (world: World, login: string) => {
  for (const person of world.people.values())
    if ([person.code, person.phone, person.mail].includes(login)) return person;
};
