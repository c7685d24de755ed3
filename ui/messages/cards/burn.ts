import { desktop } from '../../../desktop/page';
import type { Message, SocketStatus } from '../../../shared/records';
import { ChatRefusal, messageManager } from '../../services/messages';
import { isUnanswered } from '../../services/once';
import { SettingsStore } from '../../services/stores/settingsStore';

/** What the user has read once in this enterprise and the server may still have. */
const KEY = 'read-once';
type Read = Pick<Message, 'id' | 'channel'>;
const list = () => (SettingsStore.getOnce(KEY) ?? []) as Read[];
const keep = (read: Read[]) => SettingsStore.setData(KEY, read, true);

/** Has the server delete what was read. Until it has decided about a message, that stays in the list. */
async function deleteAll() {
  for (const message of list()) {
    try {
      await messageManager.recall(message);
    } catch (error) {
      if (isUnanswered(error) || (error instanceof ChatRefusal && error.isUnreachable)) return;
      if (error instanceof ChatRefusal && error.isUndecided) continue;
    }
    keep(list().filter(({ id }) => id !== message.id));
  }
}

export const wasRead = ({ id }: Pick<Message, 'id'>) => list().some(one => one.id === id);

/** Deletes a message that was read; without a link, as soon as there is one in its enterprise. */
export function burn({ id, channel }: Message) {
  keep([...list(), { id, channel }]);
  void deleteAll();
}

/** Deletes what is left from earlier whenever there is a link. Returns the function that ends this. */
export function burnLeftOver() {
  const look = (link?: { status: SocketStatus }) => void (link?.status === 'connected' && deleteAll());
  void desktop.call('linkState').then(look); // it may be there already
  return desktop.on('linkChanged', look);
}
