export type Platform = 'linux' | 'win32' | 'darwin';
export type AppLocale = 'zh-CN' | 'en-US';
export type AppTheme = 'light' | 'dark' | 'green';

/** Settings of the deployment for the pages, which have them before their first script runs. */
export interface PageSettings {
  /** The address of the passport, unless the user is bound to an organisation with its own. */
  passportUrl: string;
  /** This client's id and secret at the passport, encoded for HTTP Basic. */
  passportCredential: string;
  /** The RSA public key (PEM) that encrypts passwords for the default passport. */
  passwordKey: string;
  /** The address that finds an organisation's passport by its code. */
  bindingUrl: string;
  statisticsUrl: string;
  feedbackUrl: string;
  /** The address of the privacy policy and the terms of service. */
  policyUrl: string;
  /** The assistant's page for enterprises without their own. */
  assistantUrl?: string;
  /** The link of the app center's banner for enterprises without their own. */
  bannerUrl?: string;
}

/** `config.yml`: everything that differs between deployments. */
export interface DeploymentSettings {
  /** Host name of the main server. */
  server: string;
  /** `key` is the public key (PEM) for the signatures of releases. Others aren't installed. */
  update: { url: string; channel: string; key: string };
  pages: PageSettings;
  /** Requests to these hosts carry the user's token. */
  articleHost: string;
  publicTiloHost: string;
  /**
   * Sites that get the user's token if they ask for it, besides those of the enterprise's own apps, tabs and servers.
   */
  ownSites?: string[];
  /** Pinged to find out whether there is a network at all. */
  reachabilityHost: string;
  /**
   * The key of the local databases: 16 printable ASCII characters. Without it, the program makes its own at the first
   * start.
   */
  databaseKey?: string;
  /**
   * The key of the pages' encrypted settings as Base64. Only the value at the first start counts, so that the settings
   * stay readable.
   */
  settingsKey?: string;
  /** The addresses of three pictures that pages ask for. */
  pictures: { logoPath: string; qrcodeImg: string; mockAvatar: string };
}

/** What a page knows of the machine and the deployment before its first script runs. */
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
