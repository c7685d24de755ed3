/** The state of another site's page in a frame of ours. */
export interface HostedViewState {
  url: string;
  title: string;
  isLoading: boolean;
  canGoBack: boolean;
  canGoForward: boolean;
}

/** What has become of a file that a hosted page gives: "lost" if it won't come, whoever has ended it. */
export interface HostedDownload {
  name: string;
  step: 'coming' | 'saved' | 'lost';
}
