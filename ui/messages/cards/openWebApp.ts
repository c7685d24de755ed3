import { desktop } from '../../../desktop/page';

/** Where a card leads: a page for desktops, or one for phones alone. */
export interface CardLink {
  pcUrl?: string;
  url?: string;
}

/** The main window opens it as an app, whichever window shows the card; one for phones gets a window of their shape. */
export const openWebApp = ({ pcUrl, url = '' }: CardLink, title: string, name = title) =>
  desktop.tell('chat-history-view-approve-details', {
    ...{ fromCard: true, title, name },
    ...(pcUrl ? { url: pcUrl, mini_win: false } : { url, mini_win: true }),
  });
