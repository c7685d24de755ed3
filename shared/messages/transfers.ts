import type { TransferTask } from '../records';

/** Uploads and downloads of files. */
export type TransferMessages = {
  tells: {
    /** Starts a transfer, or continues the one with the same id. */
    'start-transfer': TransferTask;
    /** Stops a transfer and deletes its partial data. */
    'abort-transfer': { id: string };
    /** Removes a transfer from the list, and stops it first if it is under way. */
    'remove-transfer': { id: string };
    /** The message with the uploaded file is being sent, so the finished upload needn't be reported to a page again. */
    'upload-was-sent': { id: string };
  };
  calls: {
    /** All of the user's transfers in this enterprise, the newest first. From now on the sender gets every change. */
    'get-transfers': { answer: TransferTask[] };
  };
  callsNow: object;
  events: {
    'transfer-changed': TransferTask;
    'transfer-removed': { id: string };
  };
};
