import { amount, list, maybe, type Read, record, words } from './fields';

/** A person in the enterprise's directory as it is stored; flags are 1 or 0. */
export interface ContactRow {
  id: string;
  name: string | null;
  code: string | null;
  pinyin: string | null;
  name_global: string | null;
  mobile: string | null;
  tel: string | null;
  email: string | null;
  office: string | null;
  has_head: number | null;
  org_id: string | null;
  sort_order: number | null;
  is_group_admin: number | null;
  join_time: string | null;
  update_time: string | null;
  visible: number | null;
  company_id: string | null;
  first_org: string | null;
  second_org: string | null;
  third_org: string | null;
  pinyin_initials: string | null;
  click_count: number;
  last_click_timestamp: number | null;
}

/** A person with the names of their main department. */
export type ContactWithOrg = ContactRow & {
  org_name: string | null;
  org_name_global: string | null;
  /** Set if the person is no longer in the directory. */
  has_left?: 1;
};

export type ContactHit = Pick<
  ContactWithOrg,
  | 'id'
  | 'name'
  | 'name_global'
  | 'code'
  | 'org_id'
  | 'sort_order'
  | 'update_time'
  | 'pinyin_initials'
  | 'company_id'
  | 'first_org'
  | 'second_org'
  | 'third_org'
  | 'org_name'
  | 'org_name_global'
>;

/** A person in one of their departments: `org_id` and `visible` are those of this department. */
export type ContactPlace = Omit<ContactRow, 'click_count' | 'last_click_timestamp'>;

export interface OrganizationRow {
  id: string;
  name: string | null;
  pinyin: string | null;
  name_global: string | null;
  /** 0 and 9 stand for the company itself. */
  org_type: number | null;
  parent_id: string | null;
  sort_order: number | null;
  update_time: string | null;
  visible: number | null;
  code?: string | null;
}

export interface DepartmentShort {
  id: string;
  name: string | null;
  name_global: string | null;
  parent: string | null;
  sortOrder: number | null;
}
export type Department = DepartmentShort & Pick<OrganizationRow, 'visible' | 'org_type'>;

/** A person's membership in a department. Times are in milliseconds, 0 if unknown. */
export interface MultiOrgContactRow {
  id: string;
  org_id: string;
  visible: number | null;
  office_type: string | null;
  office_name: string | null;
  is_main: string | null;
  entry_time: number | null;
  separation_time: number | null;
  subsidiary_org: string | null;
}

export type DirectorySyncStatus = 'initStart' | 'loading' | 'initSuccess' | 'initError';

/**
 * Why synchronising the directory failed. Four of these come from the back end: for failed requests and for failed
 * storing.
 */
export const addressBookErrorCode = {
  clientNetworkInstability: 'client_network_instability',
  clientNetworkUnavailable: 'client_network_unavailable',
  serviceNotAvailable: 'address_book_service_not_available',
  allTimeout: 'address_book_request_all_timeout',
  allFail: 'address_book_request_all_fail',
  allSaveFail: 'address_book_request_all_save_fail',
  updateTimeout: 'address_book_request_update_timeout',
  updateFail: 'address_book_request_update_fail',
  updateSaveFail: 'address_book_request_update_save_fail',
} as const;
export type AddressBookErrorCode = (typeof addressBookErrorCode)[keyof typeof addressBookErrorCode];

export interface ContactsInitResult {
  contacts_status: DirectorySyncStatus;
  errorCode?: AddressBookErrorCode | null;
}

export interface OrgsInitResult {
  organization_status: DirectorySyncStatus;
  rootID?: string;
  /** All departments, also those that aren't visible; only with "initSuccess". */
  orgs?: OrganizationRow[];
  errorCode?: AddressBookErrorCode | null;
}

export interface DirectoryStatus {
  contactsStatus: DirectorySyncStatus;
  contactsErrorCode: AddressBookErrorCode | null;
  organizationStatus: DirectorySyncStatus;
  rootID: string;
  /** All departments, also those that aren't visible; only with "initSuccess". */
  orgs?: OrganizationRow[];
  organizationErrorCode: AddressBookErrorCode | null;
}

/** A switch is on for any value that doesn't say no. */
const isOn = (said: unknown) => Boolean(said) && said !== 'false' && said !== '0';
/** The enterprise's switches and settings. Those that the server doesn't know are missing. */
export const sysConfigFields = {
  EnableContactControlConfig: maybe(isOn),
  EnableServiceChannel: maybe(isOn),
  /** In megabytes. */
  MaximumInputFileSize: maybe(amount),
  EnableChatWatermark: maybe(isOn),
  EnableContactWatermark: maybe(isOn),
  EnableAppCenterWatermark: maybe(isOn),
  EnableUserDeviceStatus: maybe(isOn),
  EnableAiAgent: maybe(isOn),
  WebAssistantAddress: maybe(words),
  CommandPanel: maybe(record({ all: record({ commands: list(record({ name: words, command: maybe(words) })) }) })),
  SuperAssistantCode: maybe(words),
  AppCenterListVersionNew: maybe(isOn),
};
export const sysConfig = record(sysConfigFields);
export type SysConfig = Read<typeof sysConfig>;
