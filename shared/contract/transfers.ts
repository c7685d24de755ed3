import type { TransferTask } from '../records';

/** Uploads and downloads of files. */
export type TransferContract = {
  tells: {
    /** Starts a transfer, or continues the one with the same id. */
    startTransfer: TransferTask;
    /** Stops a transfer and deletes its partial data. */
    abortTransfer: { id: string };
    /** Removes a transfer from the list, and stops it first if it is under way. */
    removeTransfer: { id: string };
    /** The message with the uploaded file is being sent, so the finished upload needn't be reported to a page again. */
    uploadWasSent: { id: string };
  };
  calls: {
    /** All of the user's transfers in this enterprise, the newest first. From now on the sender gets every change. */
    getTransfers: { answer: TransferTask[] };
  };
  callsNow: object;
  events: {
    transferChanged: TransferTask;
    transferRemoved: { id: string };
  };
};
