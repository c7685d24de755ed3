/** A page of another site in a frame of one of ours, as it stands. */
export interface HostedViewState {
  url: string;
  title: string;
  isLoading: boolean;
  canGoBack: boolean;
  canGoForward: boolean;
}
