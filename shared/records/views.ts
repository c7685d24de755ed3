/** The state of another site's page in a frame of ours. */
export interface HostedViewState {
  url: string;
  title: string;
  isLoading: boolean;
  canGoBack: boolean;
  canGoForward: boolean;
}
