import { desktop } from '../../../desktop/page';
import {
  isUnderWay,
  type TransferApp,
  type TransferMetadata,
  type TransferTask,
  transferApps,
} from '../../../shared/records';
import { serverTime } from '../../../shared/serverClock';
import { makeEmitter } from '../emitter';
import { forEnterprise, here, isHere } from '../here';
import { Live, LiveValue } from '../live';
import { getCurrentEnterprise } from '../session/identity';

const makeTask =
  (type: TransferTask['type']) =>
  (file: TransferTask['file'], app: TransferApp, metadata: TransferMetadata): TransferTask => ({
    ...{ id: crypto.randomUUID(), type, app, file, metadata },
    ...{ state: 'waiting', creationDate: serverTime(), progress: 0, speed: 0 },
    enterprise: String(getCurrentEnterprise()),
  });
/** `file.path` says where the file lies; `pathFor` finds a place for one that has none. */
export const UploadTask = makeTask('upload');
export const DownloadTask = makeTask('download');

/** Events about a transfer; listeners get its task. */
type TaskEvent =
  | 'chat-upload-added'
  | 'chat-progress'
  /** The file is at the server, so that its message can be sent. */
  | 'chat-upload-complete'
  | 'chat-upload-failed'
  | 'task-added'
  | 'task-complete'
  | 'task-failed'
  | 'task-aborted'
  | 'chat-download-complete'
  | 'cloud-drive-upload-failed';

/**
 * `isLeftOver`: it had begun before this page, so that the one before may have sent its message already. `isRepeated`:
 * it has failed for the same reason before, and tried to go on by itself.
 */
type ToldTask = TransferTask & { isLeftOver?: boolean; isRepeated?: boolean };

type TransferEvents = Record<TaskEvent, ToldTask> & {
  /** The file of a message has another path now, or none when it is gone. */
  'chat-download-localPath-update': { msgId: string; localPath?: string };
};

/** The events of a new transfer and of each state that it comes into. */
const told: Record<
  `${'chat' | 'drive'} ${TransferTask['type']}`,
  { [Change in 'added' | TransferTask['state']]?: TaskEvent[] }
> = {
  'chat upload': {
    added: ['chat-upload-added'],
    doing: ['chat-progress'],
    finish: ['chat-upload-complete'],
    fail: ['chat-upload-failed'],
    abort: ['task-aborted'],
  },
  'chat download': {
    added: ['task-added'],
    finish: ['chat-download-complete', 'task-complete'],
    fail: ['task-failed'],
    abort: ['task-aborted'],
  },
  'drive upload': {
    added: ['task-added'],
    finish: ['task-complete'],
    fail: ['cloud-drive-upload-failed'],
    abort: ['task-aborted'],
  },
  'drive download': {
    added: ['task-added'],
    finish: ['task-complete'],
    fail: ['task-failed'],
    abort: ['task-aborted'],
  },
};
const kindOf = ({ app, type }: TransferTask) => `${app === transferApps.chat ? 'chat' : 'drive'} ${type}` as const;
const keyOf = ({ id, metadata }: TransferTask) => metadata.msgId ?? id;

const MIB = 1024 * 1024;
const SIZE_LIMIT = 500 * MIB;
const cut = (size: number) => Math.trunc(size * 100) / 100;

/** The transfers as this page shows them. The back end carries them out, also after the page has gone. */
class UploadDownloadManager {
  /** The newest first. */
  readonly tasks = new LiveValue<readonly TransferTask[]>([]);
  /** The newest task of each message, by the message's id; any other by its own. */
  readonly byMessage = new Live<TransferTask>();
  /** The largest file that may be sent, in bytes; callers have to check it. */
  upFileSizeMax = SIZE_LIMIT;
  /** The time in the name of the last pasted picture. */
  lastTimestamp = Date.now();
  readonly #events = makeEmitter<TransferEvents>();
  /** Finished uploads whose messages nobody has sent yet. */
  #complete: ToldTask[] = [];
  /** Ids of the transfers that were there before this page, or before the user came into this enterprise. */
  readonly #leftOver = new Set<string>();

  constructor() {
    desktop.on('transferChanged', task => {
      // An upload that ends after the user has left its enterprise waits at the back end: its message is sent when they
      // return.
      if (isHere(task.enterprise)) this.#take(task);
    });
    desktop.on('transferRemoved', ({ id }) => this.#forget(id));
    void this.#load();
    forEnterprise(() => {
      this.tasks.set([]);
      this.byMessage.clear();
      this.#complete = [];
      this.#leftOver.clear();
      void this.#load();
    });
  }
  async #load() {
    for (const task of ((await here.call('getTransfers')) ?? []).reverse())
      if (!this.findTask(task.id)) {
        this.#leftOver.add(task.id);
        this.#take(task, true);
      }
  }

  upload = (task: TransferTask) => this.#begin(task);
  /**
   * Continues an earlier upload with this id from where it ended. `isSilent`: without events, since its message is
   * there.
   */
  reupload(task: TransferTask, isSilent = false) {
    this.#leftOver.add(task.id);
    return this.#begin(task, isSilent);
  }
  download = (task: TransferTask) => this.#begin(task);
  #begin(task: TransferTask, isSilent = false) {
    this.#take({ ...task, state: 'waiting' }, isSilent);
    here.tell('startTransfer', task);
    return task.id;
  }

  /** Tries once more, from where it stands. */
  restart(id: string) {
    const task = this.findTask(id);
    if (task) here.tell('startTransfer', task);
  }
  /** Ends it for good. */
  abort = (id: string) => here.tell('abortTransfer', { id });
  /** Takes it out of the list, and ends it where it is under way. */
  remove = (id: string) => here.tell('removeTransfer', { id });
  /** Takes out all that have ended. A message's own upload stays, so that it can go on from there. */
  removeAll() {
    for (const task of this.tasks.get())
      if ((task.state === 'finish' || task.state === 'fail') && kindOf(task) !== 'chat upload') this.remove(task.id);
  }

  findTask = (id: string) => this.tasks.get().find(task => task.id === id);
  findTaskByMsgId = (msgId: string) => this.byMessage.get(msgId);

  #take(task: TransferTask, isSilent = false) {
    const { id, state } = task;
    const before = this.findTask(id);
    const tasks = this.tasks.get();
    this.tasks.set(before ? tasks.map(one => (one === before ? task : one)) : [task, ...tasks]);
    const newest = this.byMessage.get(keyOf(task));
    if (!newest || newest.id === id || newest.creationDate <= task.creationDate) this.byMessage.set(keyOf(task), task);

    const events = told[kindOf(task)];
    const isNews = state === 'doing' || state !== before?.state;
    for (const name of [...((!before && events.added) || []), ...((isNews && events[state]) || [])]) {
      if (name === 'chat-upload-complete') this.#tellComplete({ ...task, isLeftOver: this.#leftOver.has(id) });
      else if (!isSilent) this.#events.emit(name, { ...task, isRepeated: task.error && before?.error === task.error });
    }
    if (state === 'fail' || state === 'abort') this.#tellComplete(); // others may have waited for it
  }
  /** Whether files that were sent together with this one, and before it, are still on their way. */
  #isTooEarly({ id, metadata: { batch } }: TransferTask) {
    const tasks = this.tasks.get();
    const earlier = tasks.slice(tasks.findIndex(task => task.id === id) + 1);
    return batch !== undefined && earlier.some(task => task.metadata.batch === batch && isUnderWay(task));
  }
  /** Hands finished uploads to whoever sends their messages. Without a listener they wait, also over a restart. */
  #tellComplete(...tasks: ToldTask[]) {
    this.#complete.push(...tasks);
    if (!this.#events.isHeard('chat-upload-complete')) return;
    const places = new Map(this.tasks.get().map(({ id }, place) => [id, place]));
    const placeOf = ({ id }: ToldTask) => places.get(id) ?? 0;
    const ready = this.#complete.filter(task => !this.#isTooEarly(task)).sort((a, b) => placeOf(b) - placeOf(a));
    this.#complete = this.#complete.filter(task => !ready.includes(task));
    for (const task of ready) {
      this.#events.emit('chat-upload-complete', task);
      here.tell('uploadWasSent', { id: task.id });
    }
  }
  #forget(id: string) {
    const task = this.findTask(id);
    if (!task) return;
    this.tasks.set(this.tasks.get().filter(one => one !== task));
    if (this.byMessage.get(keyOf(task)) === task) this.byMessage.set(keyOf(task), undefined);
  }

  /** Returns the function that ends the listening. */
  on = <Name extends keyof TransferEvents>(name: Name, run: (data: TransferEvents[Name]) => void) => {
    const end = this.#events.addListener(name, run);
    if (name === 'chat-upload-complete') this.#tellComplete();
    return end;
  };
  removeListener = this.#events.removeListener;

  updateMsgLocalPath = (msgId: string, localPath?: string) =>
    this.#events.emit('chat-download-localPath-update', { msgId, localPath });

  /** As the enterprise has it, in megabytes; it may say nothing that is a number. */
  limitSize(megabytes: unknown) {
    this.upFileSizeMax = Number.parseInt(String(megabytes), 10) * MIB || SIZE_LIMIT;
  }
  /** "500M", "1.5G" */
  getUpFileSizeMaxStr() {
    const size = this.upFileSizeMax / MIB;
    return size < 1024 ? `${cut(size)}M` : `${cut(size / 1024)}G`;
  }
}
export const uploadDownloadManager = new UploadDownloadManager();
