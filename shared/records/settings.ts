export type Platform = 'linux' | 'win32' | 'darwin';
export type AppLocale = 'zh-CN' | 'en-US';
export type AppTheme = 'light' | 'dark' | 'green';

/** The deployment's values that pages use; they get them before their first script. */
export interface PageSettings {
  /** The passport used while no organisation is bound. */
  passportUrl: string;
  /** Client id and secret of this client at the passport, as HTTP Basic carries them. */
  passportCredential: string;
  /** RSA public key (PEM) for passwords at the default passport. */
  passwordKey: string;
  /** Finds an organisation's passport by its code. */
  bindingUrl: string;
  statisticsUrl: string;
  feedbackUrl: string;
  /** Where the policy and service pages lie. */
  policyUrl: string;
  /** The assistant's page, for enterprises that name none. */
  assistantUrl?: string;
  /** Where the app center's banner leads while an enterprise has none. */
  bannerUrl?: string;
}

/** `config.yml`: everything that differs between deployments. */
export interface DeploymentSettings {
  /** Host name of the main server. */
  server: string;
  /** `key` is the public one (PEM) of releases: others are not installed. */
  update: { url: string; channel: string; key: string };
  pages: PageSettings;
  /** Hosts whose pages get the user's token with their requests. */
  articleHost: string;
  publicTiloHost: string;
  /** Sites that get the user's token when they ask, beside those of the enterprise's own apps, tabs and servers. */
  ownSites?: string[];
  /** Pinged to tell "no network" from "no service". */
  reachabilityHost: string;
  /** Key of the local databases: 16 printable ASCII characters. Without one the program makes its own at the first start. */
  databaseKey?: string;
  /** Key of the pages' encrypted settings, a Base64 text. It counts at the first start: what was written stays readable. */
  settingsKey?: string;
  /** Addresses of three pictures that pages ask for. */
  pictures: { logoPath: string; qrcodeImg: string; mockAvatar: string };
}

/** What a page knows of its machine and deployment from its first line on. */
export interface PageFacts {
  settings: PageSettings;
  platform: Platform;
  /** Processor architecture: "x64", "arm64" … */
  arch: string;
  osType: string;
  osRelease: string;
  version: string;
  isDevelopment: boolean;
  /** The operating system's locale. */
  locale: string;
}
