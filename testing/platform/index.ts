import type { DeploymentSettings } from '../../shared/records';
import { makeAccounts } from './accounts';
import { makeClients } from './clients';
import { makeColleagues } from './colleagues';
import type { Control } from './control';
import { makeControl } from './controls';
import { makeConversations } from './conversations';
import { makeDevices } from './devices';
import { makeDispatcher } from './dispatcher';
import { makeDrive } from './drive';
import type { Endpoint } from './endpoints';
import { addFavorites } from './favorites';
import { makeFiles } from './files';
import { makeGroups } from './groups';
import { makeWriter } from './history';
import { COMMON_SERVERS, type CommonServer, ENTERPRISE_SERVERS, type EnterpriseServer, type House } from './house';
import { type HttpServer, listen } from './http';
import { openLink } from './link';
import { appLinks } from './links';
import { addGroups, openOffice } from './office';
import { makeOrganisation } from './organisation';
import { makeRandom } from './random';
import { makeReleases } from './releases';
import { apps } from './servers/apps';
import { channels } from './servers/channels';
import { clientRegistry } from './servers/clientRegistry';
import { controlServer } from './servers/control';
import { drive } from './servers/drive';
import { favorites } from './servers/favorites';
import { files } from './servers/files';
import { groups } from './servers/groups';
import { messages } from './servers/messages';
import { objects } from './servers/objects';
import { passport, tenantPassport } from './servers/passport';
import { services } from './servers/services';
import { binding, bot, distribution, feedback, policy, statistics, storage } from './servers/small';
import { tilo } from './servers/tilo';
import { updates } from './servers/updates';
import { addHostedPages } from './setup';
import { fillDrive } from './shelves';
import { addShowcase } from './showcase';
import { makeStorage } from './storage';
import { bare, carelessly, countIds } from './unkind';
import type { Enterprise } from './world';

export type { Control } from './control';
export { controlAt } from './remote';

export interface PlatformOptions {
  /** Another seed gives another organisation; the same seed always gives the same one. */
  seed?: number;
  /** The number of people in the larger enterprise, at least ten. There is one conversation for every ten people. */
  people?: number;
  /** Adds groups for the first person until they have this many conversations. */
  conversations?: number;
  /** The first port; the servers use this one and those after it. Without it they use free ports. */
  port?: number;
  /** Whether people answer by themselves. Off in tests, which decide who writes what. */
  hasColleagues?: boolean;
  /**
   * Makes the servers answer in all ways that clients have to cope with: ids are numbers, empty fields are missing,
   * names are null, and refusals have status 200. If missing, UNKIND_SERVERS=1 decides. All journeys pass with it.
   */
  isUnkind?: boolean;
  /** Gets the reasons for refused calls. */
  log?(line: string): void;
}

/** An account to sign in with. */
export interface Account {
  id: string;
  login: string;
  name: string;
  phone: string;
  mail: string;
  password: string;
  enterprises: { id: string; name: string }[];
  /** What is special about the account. */
  note: string;
}

/** All that clients need to use the platform, as plain JSON. */
export interface PlatformFacts {
  accounts: Account[];
  /** The content for `config.yml`. */
  settings: DeploymentSettings;
  /** The codes that bind a client to an enterprise's own passport. */
  bindingCodes: string[];
  /** Links by which other programs open a conversation, by what they lead to. */
  links: Record<string, string>;
  /** The public key for the signatures of releases in the update feed. */
  releaseKey: string;
  /** Each server's base address, by names such as "passport" and "tilo/12". */
  addresses: Record<string, string>;
}

export interface Platform extends PlatformFacts {
  control: Control;
  close(): Promise<void>;
}

/** The endpoints of the common servers. Servers that are missing here have an address, but refuse every call. */
const COMMON: Partial<Record<CommonServer, (house: House) => Endpoint[]>> = {
  passport: house => passport(house, true),
  boundPassport: house => passport(house, false),
  binding,
  statistics,
  feedback,
  policy,
  apps,
  updates,
};
const OF_ENTERPRISE: Partial<Record<EnterpriseServer, (house: House, enterprise: Enterprise) => Endpoint[]>> = {
  tenantPassport,
  tilo,
  clientRegistry,
  chat: house => [channels, groups, files, services, favorites].flatMap(make => make(house)),
  distribution,
  bot,
  storage,
  drive,
};

/** Starts all servers that the client talks to, with people, groups and messages. */
export async function startPlatform(options: PlatformOptions = {}): Promise<Platform> {
  const {
    seed = 1,
    people = 300,
    conversations: wanted = 0,
    port = 0,
    hasColleagues = false,
    isUnkind = Boolean(process.env.UNKIND_SERVERS),
    log = () => {},
  } = options;
  const random = makeRandom(seed);
  const world = makeOrganisation(random, Math.max(10, people));
  if (isUnkind) countIds(world);
  const known = [...world.people.values()].slice(0, 4);
  const accounts = makeAccounts(world, known);
  const clients = makeClients(isUnkind ? bare : undefined);
  const conversations = makeConversations(world, clients);
  const dispatcher = makeDispatcher(log, isUnkind ? carelessly : undefined);
  const addresses: Record<string, string> = {};
  const nameOf = (server: string, enterprise?: Enterprise) => (enterprise ? `${server}/${enterprise.id}` : server);
  const devices = makeDevices();
  const [, , third, fourth] = known;
  devices.mustRegister.add(third);
  Object.assign(accounts.list.get(fourth) ?? {}, { mayUseSms: false });
  const notes = new Map([
    [third, 'has to register new devices'],
    [fourth, 'gets no SMS codes for signing in'],
  ]);
  const storage = makeStorage();
  const house: House = {
    world,
    accounts,
    clients,
    conversations,
    groups: makeGroups(conversations, world.now),
    files: makeFiles(storage, world.now),
    storage,
    releases: makeReleases(storage),
    drive: makeDrive(world, enterprise => fillDrive(enterprise, house, known)),
    devices,
    line: {},
    address: (server: string, enterprise?: Enterprise) => addresses[nameOf(server, enterprise)],
  };

  const colleagues = makeColleagues(house, known, random);
  const writer = makeWriter(house, random);
  const control = makeControl(house, dispatcher, colleagues, writer);
  const servers: HttpServer[] = [
    { name: 'control', endpoints: controlServer(control) },
    ...COMMON_SERVERS.map(name => ({
      name,
      endpoints: COMMON[name]?.(house) ?? [],
      handle: name === 'objects' ? objects(storage, dispatcher.note) : undefined,
    })),
    ...world.enterprises.flatMap(enterprise =>
      ENTERPRISE_SERVERS.map(name => ({ name, enterprise, endpoints: OF_ENTERPRISE[name]?.(house, enterprise) ?? [] })),
    ),
  ];
  const closers: (() => Promise<void>)[] = [];
  const linkEndpoints = dispatcher.know(messages(house));
  for (const [index, server] of servers.entries()) {
    dispatcher.know(server.endpoints);
    const { base, http, close } = await listen(server, port && port + index, { ...house, dispatcher });
    addresses[nameOf(server.name, server.enterprise)] = base;
    if (server.name === 'chat' && server.enterprise)
      closers.push(openLink(http, server.enterprise, linkEndpoints, { ...house, dispatcher }).close);
    closers.push(close);
  }

  for (const [index, enterprise] of world.enterprises.entries()) {
    const count = Math.max(40, people / 10) / (index ? 4 : 1);
    openOffice(enterprise, conversations, writer, { people: known, count });
    addShowcase(enterprise, conversations, writer, known);
    addFavorites(world, enterprise, writer, { people: known, limit: conversations.settings.favoriteLimit });
    addHostedPages(enterprise, house.address('apps'));
  }
  const [first] = world.enterprises;
  const more = wanted - conversations.of(first, known[0]).length;
  if (more > 0) addGroups(first, conversations, writer, known[0], { count: more, from: 100 });
  world.begin();
  colleagues.turn(hasColleagues);

  return {
    accounts: [...accounts.list].map(([person, { password }]) => ({
      id: person.id,
      login: person.code,
      name: person.name,
      phone: person.phone,
      mail: person.mail,
      password,
      enterprises: person.enterprises.map(({ id, name }) => ({ id, name })),
      note: notes.get(person) ?? '',
    })),
    settings: settingsFor(addresses, accounts, house.releases.publicKey),
    bindingCodes: world.enterprises.map(({ code }) => code),
    links: appLinks(first, accounts),
    releaseKey: house.releases.publicKey,
    addresses,
    control,
    async close() {
      colleagues.close();
      await Promise.all(closers.map(close => close()));
      storage.close();
    },
  };
}

const settingsFor = (
  addresses: Record<string, string>,
  { credential, publicKey }: { credential: string; publicKey: string },
  releaseKey: string,
): DeploymentSettings => ({
  server: '127.0.0.1',
  update: { url: `${addresses.updates}/`, channel: 'lastest', key: releaseKey },
  pages: {
    passportUrl: addresses.passport,
    passportCredential: credential,
    passwordKey: publicKey,
    bindingUrl: addresses.binding,
    statisticsUrl: addresses.statistics,
    feedbackUrl: addresses.feedback,
    policyUrl: addresses.policy,
  },
  articleHost: 'article.localhost',
  publicTiloHost: 'tilo.localhost',
  reachabilityHost: '127.0.0.1',
  pictures: {
    logoPath: `${addresses.policy}/pictures/logo.png`,
    qrcodeImg: `${addresses.policy}/pictures/contact.png`,
    mockAvatar: `${addresses.policy}/pictures/person.png`,
  },
});
