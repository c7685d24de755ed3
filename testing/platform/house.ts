import type { Accounts } from './accounts';
import type { Clients } from './clients';
import type { Conversations } from './conversations';
import type { Devices } from './devices';
import type { Drive } from './drive';
import type { Files } from './files';
import type { Groups } from './groups';
import type { Line } from './line';
import type { Releases } from './releases';
import type { Storage } from './storage';
import type { Enterprise, World } from './world';

/** The servers that exist once. The second list has those that each enterprise has for itself. */
export const COMMON_SERVERS = [
  'passport',
  'boundPassport',
  'binding',
  'statistics',
  'feedback',
  'policy',
  'apps',
  'objects',
  'updates',
] as const;
export const ENTERPRISE_SERVERS = [
  'tenantPassport',
  'tilo',
  'clientRegistry',
  'chat',
  'distribution',
  'bot',
  'storage',
  'drive',
] as const;
export type CommonServer = (typeof COMMON_SERVERS)[number];
export type EnterpriseServer = (typeof ENTERPRISE_SERVERS)[number];

/** What the servers share. */
export interface House {
  world: World;
  accounts: Accounts;
  clients: Clients;
  devices: Devices;
  conversations: Conversations;
  groups: Groups;
  files: Files;
  storage: Storage;
  drive: Drive;
  releases: Releases;
  line: Line;
  /** The answer of the version check, if there is a new version. */
  newVersion?: { statusCode: number; latestVersion: string; changelog: string; upgradeUrl: string };
  address(server: CommonServer): string;
  address(server: EnterpriseServer, enterprise: Enterprise): string;
}
