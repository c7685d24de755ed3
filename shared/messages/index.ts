import type { CaptureMessages } from './capture';
import type { Ask, Messages } from './contract';
import type { ConversationMessages } from './conversations';
import type { LinkMessages, PictureMessages } from './link';
import type { MachineMessages } from './machine';
import type { OutsideMessages } from './outside';
import type { SignInMessages } from './session';
import type { ShellMessages } from './shell';
import type { StoreMessages } from './store';
import type { TransferMessages } from './transfers';
import type { UpdaterMessages } from './updater';
import type { ViewMessages } from './views';
import type { WebAppMessages } from './webApps';

export type * from './capture';
export type * from './contract';
export type * from './conversations';
export { JsonText } from './json';
export type * from './link';
export type * from './machine';
export type * from './outside';
export type * from './session';
export type * from './shell';
export type * from './store';
export type * from './transfers';
export type * from './updater';
export type * from './views';
export type * from './webApps';

/** The messages of each part of the back end, which hands in their handlers. */
export type Owners = {
  capture: CaptureMessages;
  shell: ShellMessages;
  outside: OutsideMessages;
  machine: MachineMessages;
  signIn: SignInMessages;
  link: LinkMessages;
  conversations: ConversationMessages;
  pictures: PictureMessages;
  store: StoreMessages;
  transfers: TransferMessages;
  updater: UpdaterMessages;
  views: ViewMessages;
  webApps: WebAppMessages;
};

type Together<T> = (T extends unknown ? (part: T) => void : never) extends (whole: infer Whole) => void ? Whole : never;

/** All messages between the pages and the back end. */
export type AllMessages = {
  [Kind in 'tells' | 'calls' | 'callsNow' | 'events']: Together<Owners[keyof Owners][Kind]>;
};

export type AskBackEnd = Ask<AllMessages>;

type NamesOf<Owner extends keyof Owners, Kind extends keyof Messages> = {
  [One in Owner]: keyof Owners[One][Kind];
}[Owner];
type EnterpriseOwner = 'store' | 'conversations' | 'pictures' | 'transfers';
type EnterpriseCalls = NamesOf<EnterpriseOwner, 'calls'> | 'queryChat' | 'sendToChat' | 'clientId';
type EnterpriseTells = NamesOf<EnterpriseOwner, 'tells'>;
/** The messages that concern the enterprise that the page belongs to. */
export type AskAboutEnterprise = Pick<
  Ask<{
    tells: Pick<AllMessages['tells'], EnterpriseTells>;
    calls: Pick<AllMessages['calls'], EnterpriseCalls>;
    callsNow: object;
    events: object;
  }>,
  'tell' | 'call'
>;
/** All other messages. */
export type AskApart = Ask<{
  tells: Omit<AllMessages['tells'], EnterpriseTells>;
  calls: Omit<AllMessages['calls'], EnterpriseCalls>;
  callsNow: AllMessages['callsNow'];
  events: AllMessages['events'];
}>;
