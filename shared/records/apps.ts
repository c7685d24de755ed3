/** A light app, with the field names of the app center. */
export interface LightApplicationRow {
  id: string;
  category_id?: string | null;
  ico?: string | null;
  mini_win?: boolean | number | null;
  uri?: string | null;
  /** The address for desktops. */
  uri_pc?: string | null;
  ver?: string | null;
  note?: string | null;
  type?: number | null;
  ico_id?: string | null;
  is_sso?: boolean | number | null;
  status?: number | null;
  use_wk?: boolean | number | null;
  app_name?: string | null;
  help_url?: string | null;
  essential?: number | null;
  sort_order?: number | null;
  use_header?: number | null;
  install_uri?: string | null;
  is_zoomable?: boolean | number | null;
  category_order?: number | null;
  min_cli_ver_ios?: string | null;
  min_cli_ver_android?: string | null;
  app_use_state?: number | null;
  app_use_tip_en?: string | null;
  app_use_tip_hans?: string | null;
  app_use_tip_hant?: string | null;
  app_use_day_start?: string | null;
  app_use_day_end?: string | null;
  app_use_time_start?: string | null;
  app_use_time_end?: string | null;
  app_use_state_const?: number | null;
}

export interface LightAppCategory {
  categoryID: string;
  categoryName: string | null;
  appList?: LightApplicationRow[];
}

/** The content of the app center, as its server sends it and as it is stored; `ads` are its banners. */
export interface LightAppCenterData {
  categories?: LightAppCategory[];
  ads?: unknown;
}

export interface MainTabMenus {
  name?: string;
  tabs?: unknown[];
  state?: string;
  version?: string;
  lastUpdate?: string | number;
}

/** `MainTabMenus` as it is stored. */
export interface LocalTabMenus {
  name: string | null;
  tabs: unknown[] | null;
  state: string | null;
  version: string | null;
  last_update: string | number | null;
  creation_date: string | number | null;
}
