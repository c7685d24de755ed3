import type { TransferTask } from '../records';

/** Files on their way between this machine and the platform's storage. */
export type TransferMessages = {
  tells: {
    /** Begins it, or goes on with the one of this id from where it stands. */
    'start-transfer': TransferTask;
    /** Ends it for good: nothing stays of what has arrived. */
    'abort-transfer': { id: string };
    /** Takes it out of the list; one under way ends first. */
    'remove-transfer': { id: string };
    /** The message of a finished upload is on its way, so that nobody has to be told of it again. */
    'upload-was-sent': { id: string };
  };
  calls: {
    /** All of the user's in this enterprise, the newest first. The sender hears of every change from now on. */
    'get-transfers': { answer: TransferTask[] };
  };
  callsNow: object;
  events: {
    'transfer-changed': TransferTask;
    'transfer-removed': { id: string };
  };
};
