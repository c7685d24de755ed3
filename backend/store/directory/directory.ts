import type { DesktopWindow } from '../../../desktop/types';
import {
  type AddressBookErrorCode,
  addressBookErrorCode,
  type DirectoryStatus,
  type DirectorySyncStatus,
  type OrganizationRow,
} from '../../../shared/records';
import { log } from '../../log';
import type { Store } from '../operations';
import type { DirectoryAccess } from './server';
import type { DirectoryPart, SyncEnd } from './sync';

export interface DirectoryPartners {
  mainWindow(): DesktopWindow | undefined;
  pingLog: {
    /** Pings the server and reports the outcome through the window. */
    pingNet(url: string, window: DesktopWindow | undefined, tag: string): void;
  };
}

interface State {
  status: DirectorySyncStatus;
  errorCode?: AddressBookErrorCode;
}

const DIAGNOSES = { contacts: '通讯录同步_user_query_time:', organization: '组织同步_org_query_time:' };

/** Keeps the stored directory of one enterprise up to date, and tells the main window how that goes. */
export class Directory {
  readonly #states: Record<DirectoryPart, State> = {
    contacts: { status: 'initStart' },
    organization: { status: 'initStart' },
  };
  #rootID = 'root';
  #isPrepared = false;
  #contactsSync?: Promise<void>;

  constructor(
    private readonly store: Store,
    readonly access: DirectoryAccess,
    private readonly partners: DirectoryPartners,
    /** False once another directory has replaced this one. */
    private readonly isCurrent: () => boolean,
  ) {}

  /** Called after sign-in and after a change of enterprise. */
  async start() {
    await this.syncContacts();
    await this.syncOrganization();
    await this.#attempt(() => this.store.fillInitials());
  }

  /** Synchronises again, since the server may have refused the old token. */
  async tokenRefreshed(token: string) {
    this.access.token = token;
    await Promise.all([this.syncContacts(), this.syncOrganization()]);
  }

  /** Called when a page asks for it. */
  async refresh(): Promise<DirectoryStatus> {
    await this.syncContacts();
    await this.syncOrganization();
    const { contacts, organization } = this.#states;
    return {
      contactsStatus: contacts.status,
      contactsErrorCode: contacts.errorCode ?? null,
      organizationStatus: organization.status,
      rootID: this.#rootID,
      orgs: await this.#findOrgs(),
      organizationErrorCode: organization.errorCode ?? null,
    };
  }

  /**
   * Synchronises the contacts, or joins a synchronisation that is under way. Never fails: the window is told the
   * outcome.
   */
  syncContacts() {
    this.#contactsSync ??= this.#prepare()
      .then(() => this.#sync('contacts'))
      .finally(() => {
        this.#contactsSync = undefined;
      });
    return this.#contactsSync;
  }
  syncOrganization() {
    return this.#sync('organization');
  }

  /** Tells a page how the last synchronisation ended. If one is under way, its end will be told anyway. */
  async answer(part: DirectoryPart, window: DesktopWindow) {
    if (!['initSuccess', 'initError'].includes(this.#states[part].status)) return;
    this.#report(part, { orgs: part === 'organization' ? await this.#findOrgs() : undefined, to: window });
  }

  async #attempt<Answer>(work: () => Promise<Answer>) {
    try {
      return await work();
    } catch (error) {
      if (this.isCurrent()) log.error('a step of the directory failed', error);
    }
  }

  /** Fetches the enterprise's switches and the rule for who is visible, until both have succeeded once. */
  async #prepare() {
    if (this.#isPrepared) return;
    const config = await this.#attempt(() => this.store.loadSysConfig(this.access));
    if (config && this.isCurrent()) this.partners.mainWindow()?.tell('sysConfig', config);
    const hasAuthority = await this.#attempt(() => this.store.loadAuthority(this.access));
    this.#isPrepared = Boolean(config && hasAuthority);
  }

  async #sync(part: DirectoryPart) {
    if (!this.isCurrent()) return;
    const { partners, access } = this;
    const { token } = access;
    this.#states[part] = { status: 'loading' };
    const { errors, since, status, rootID, orgs }: SyncEnd = (await this.#attempt(() =>
      this.store.syncDirectory(part, access),
    )) ?? { errors: [addressBookErrorCode.allFail] };
    this.#rootID = rootID ?? this.#rootID;

    if (!this.isCurrent()) {
      // The window belongs to another enterprise by now, and would take this end for that one's.
      this.#states[part] = { status: 'initError', errorCode: addressBookErrorCode[since ? 'updateFail' : 'allFail'] };
      return;
    }
    if (status === 401 && token === access.token) partners.mainWindow()?.tell('tokenExpired');
    for (const errorCode of errors) {
      this.#states[part] = { status: 'initError', errorCode };
      this.#report(part);
    }
    if (!errors.length) {
      this.#states[part] = { status: 'initSuccess' };
      partners.mainWindow()?.tell('visibilityUpdated');
      this.#report(part, { orgs });
    } else partners.pingLog.pingNet(access.server, partners.mainWindow(), `${DIAGNOSES[part]}${since ?? ''}`);
  }

  #report(
    part: DirectoryPart,
    { orgs, to = this.partners.mainWindow() }: { orgs?: OrganizationRow[]; to?: DesktopWindow } = {},
  ) {
    const { status, errorCode } = this.#states[part];
    if (part === 'contacts') to?.tell('contactsInit', { contacts_status: status, errorCode });
    else to?.tell('organizationInit', { organization_status: status, rootID: this.#rootID, orgs, errorCode });
  }

  async #findOrgs() {
    if (this.#states.organization.status === 'initSuccess') return this.#attempt(() => this.store.findAllDepts(false));
  }
}
