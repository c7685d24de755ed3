import type { Channel, ContactRow, Message } from '../../shared/records';
import { forEnterprise } from './here';
import { LiveValue } from './live';

/** A point of the window, in its pixels: where somebody has clicked. */
export interface Place {
  x: number;
  y: number;
}

/** A kind of search result, as the tabs of the global search are called. */
export type SearchTabKey =
  `search_tab_key_${'all' | 'contacts' | 'chatGroup' | 'message' | 'chat_file' | 'application' | 'utilities'}`;

/** What each dialog is given, and what it answers. */
export interface Dialogs {
  /** A question with at most two buttons; true when it was confirmed. */
  confirm: {
    input: {
      title?: string;
      message?: string;
      /** "OK" and "Cancel" where nothing is said; an empty title leaves the button out. */
      confirmTitle?: string;
      cancelTitle?: string;
      /** Escape means the confirm button: the other one loses something. */
      isConfirmSafer?: boolean;
      /** What it confirms can't be taken back. */
      danger?: boolean;
      /** A mark that tells how serious it is. */
      alertType?: 'confirm' | 'info' | 'warning' | 'error';
      /** Runs before the dialog closes; the button is busy as long. False: it has failed and was told, the question stays. */
      work?: () => Promise<unknown>;
    };
    answer: true;
  };

  // People and groups.
  /** Somebody's directory entry beside the pointer; true when a chat with them was begun from it. */
  visitCard: { input: Place & { id: string; align?: 'right' }; answer: true };
  /**
   * `fixed` people are ticked and stay so; they are not in the answer. `hasStrip`: people alone, not whole departments;
   * the chosen stand in a strip below, the company's departments at the left, and faces lead to cards. `mode`: it begins a
   * conversation with them, or hands them to `addMember`, before it answers.
   */
  choosePeople: {
    input: {
      title: string;
      fixed?: string[];
      limit?: number;
      hasStrip?: boolean;
      mode?: 'select' | 'create-channel' | 'add-group-member';
      addMember?(people: readonly ContactRow[]): unknown;
    };
    answer: ContactRow[];
  };
  choosePerson: { input: { fixed?: string[] }; answer: ContactRow };
  createChat: { input: object; answer: undefined };
  /** A direct conversation becomes a new group. */
  addMembers: { input: { channel: Channel }; answer: undefined };
  removeMembers: { input: { channel: Channel }; answer: undefined };
  addAdministrators: { input: { channel: Channel }; answer: undefined };
  transferGroup: { input: { channel: Channel }; answer: undefined };

  // Messages.
  /** `isMerged`: all of them as one message. True when they have arrived everywhere. */
  forward: { input: { messages: readonly Message[]; isMerged?: boolean }; answer: true };
  /** The quoted message with all replies to it. */
  replies: { input: { message: Message }; answer: undefined };
  /** Ids of the members who have read the message, and of those who haven't. */
  readReceipts: { input: Place & { read: readonly string[]; unread: readonly string[] }; answer: undefined };
  burnAfterRead: { input: { message: Message }; answer: undefined };
  /** Offers to download the message's file. `isToBeOpened`: it then offers to open it, and answers where it lies. */
  receiveFile: { input: { message: Message; isToBeOpened?: boolean }; answer: string };

  // The cloud drive.
  /** `path` is the file's in its volume; what is larger than `sizeLimit` bytes can't be chosen. */
  chooseDriveFile: {
    input: { title: string; sizeLimit?: number };
    answer: { volume: string; path: string; name: string; size: number };
  };
  /** `hidden` are the ids of what is moved or copied: nothing goes into itself. */
  chooseDriveFolder: {
    input: { operation: 'move' | 'copy'; hidden: readonly string[] };
    answer: { volume: string; path: string };
  };
  /** Answers the folder of this machine that they shall go to. */
  downloadFiles: {
    input: { files: readonly { id: string; name: string; size: number; type: string }[] };
    answer: string;
  };
  volumePermissions: { input: { volume: string }; answer: undefined };

  // Search.
  /** `channel`: the conversation whose messages are shown first on their tab. */
  globalSearch: { input: { keyword?: string; tab?: SearchTabKey; channel?: string }; answer: undefined };
  /** All stored messages with the keyword, beginning with those of one conversation. */
  searchHistory: { input: { keyword?: string; channel?: string }; answer: undefined };

  // The program itself.
  feedback: { input: object; answer: undefined };
  contactUs: { input: object; answer: undefined };
  /** A newer version is there. */
  update: { input: object; answer: undefined };
}
export type DialogName = keyof Dialogs;

/** What the component of a dialog gets. It closes itself, with an answer or without one. */
export interface DialogProps<Name extends DialogName> {
  input: Dialogs[Name]['input'];
  close(answer?: Dialogs[Name]['answer']): void;
}

export interface OpenDialog<Name extends DialogName = DialogName> extends DialogProps<Name> {
  id: number;
  name: Name;
}

let lastId = 0;
/** The topmost comes last. `ui/frame` draws them. */
export const openDialogs = new LiveValue<readonly OpenDialog[]>([]);

/**
 * For what moves the keyboard's focus in the page: runs it at once, or when no dialog is open any more. Returns the
 * function that calls it off.
 */
export function afterDialogs(run: () => void) {
  if (!openDialogs.get().length) return void run();
  const end = openDialogs.watch(() => {
    if (openDialogs.get().length) return;
    end();
    requestAnimationFrame(run); // the dialog is in the page until then, and has the focus
  });
  return end;
}

/** What a click asks for may have to be looked up before the dialog opens. */
const CLICK_COUNTS_MS = 1000;
let secondClickAt = Number.NEGATIVE_INFINITY;
addEventListener('click', ({ detail }) => void (secondClickAt = detail > 1 ? performance.now() : -Infinity), true);

/**
 * Shows a dialog above all that is open, whichever room it belongs to, and answers when it closes: undefined when the
 * user has only closed it. The second half of a double click opens no second one, and is never answered: for it, any
 * answer could be the wrong one.
 */
export const openDialog = <Name extends DialogName>(name: Name, input: Dialogs[Name]['input']) =>
  new Promise<Dialogs[Name]['answer'] | undefined>(resolve => {
    const isSecondClick = performance.now() - secondClickAt < CLICK_COUNTS_MS;
    if (isSecondClick && openDialogs.get().some(open => open.name === name)) return;
    const id = ++lastId;
    const close = (answer?: Dialogs[Name]['answer']) => {
      openDialogs.set(openDialogs.get().filter(dialog => dialog.id !== id));
      resolve(answer);
    };
    openDialogs.set([...openDialogs.get(), { id, name, input, close }]);
  });
forEnterprise(() => {
  for (const { close } of openDialogs.get()) close();
});
