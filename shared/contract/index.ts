import type { CaptureContract } from './capture';
import type { ConversationContract } from './conversations';
import type { LinkContract, PictureContract } from './link';
import type { MachineContract } from './machine';
import type { OutsideContract } from './outside';
import type { Ask, Contract } from './parts';
import type { SignInContract } from './session';
import type { ShellContract } from './shell';
import type { StoreContract } from './store';
import type { TransferContract } from './transfers';
import type { UpdaterContract } from './updater';
import type { ViewContract } from './views';
import type { WebAppContract } from './webApps';

export type * from './capture';
export type * from './conversations';
export { JsonText } from './json';
export type * from './link';
export type * from './machine';
export type * from './outside';
export type * from './parts';
export type * from './session';
export type * from './shell';
export type * from './store';
export type * from './transfers';
export type * from './updater';
export type * from './views';
export type * from './webApps';

/** The contract of each part of the back end, which hands in the handlers. */
export type Owners = {
  capture: CaptureContract;
  shell: ShellContract;
  outside: OutsideContract;
  machine: MachineContract;
  signIn: SignInContract;
  link: LinkContract;
  conversations: ConversationContract;
  pictures: PictureContract;
  store: StoreContract;
  transfers: TransferContract;
  updater: UpdaterContract;
  views: ViewContract;
  webApps: WebAppContract;
};

type Together<T> = (T extends unknown ? (part: T) => void : never) extends (whole: infer Whole) => void ? Whole : never;

/** All that the pages and the back end say to each other. */
export type WholeContract = {
  [Kind in 'tells' | 'calls' | 'callsNow' | 'events']: Together<Owners[keyof Owners][Kind]>;
};

export type AskBackEnd = Ask<WholeContract>;

type NamesOf<Owner extends keyof Owners, Kind extends keyof Contract> = {
  [One in Owner]: keyof Owners[One][Kind];
}[Owner];
type EnterpriseOwner = 'store' | 'conversations' | 'pictures' | 'transfers';
type EnterpriseCalls = NamesOf<EnterpriseOwner, 'calls'> | 'queryChat' | 'sendToChat' | 'clientId';
type EnterpriseTells = NamesOf<EnterpriseOwner, 'tells'>;
/** What concerns the enterprise that the page belongs to. */
export type AskAboutEnterprise = Pick<
  Ask<{
    tells: Pick<WholeContract['tells'], EnterpriseTells>;
    calls: Pick<WholeContract['calls'], EnterpriseCalls>;
    callsNow: object;
    events: object;
  }>,
  'tell' | 'call'
>;
/** All else. */
export type AskApart = Ask<{
  tells: Omit<WholeContract['tells'], EnterpriseTells>;
  calls: Omit<WholeContract['calls'], EnterpriseCalls>;
  callsNow: WholeContract['callsNow'];
  events: WholeContract['events'];
}>;
