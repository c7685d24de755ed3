import { ModuleSearchBox } from '../search';
import { ChannelList } from './ChannelList';
import { useListUpdates } from './useListUpdates';

/** The column beside the open conversation: search and the list of conversations. */
export function ConversationColumn() {
  useListUpdates();
  return (
    <div className="side-list">
      <ModuleSearchBox tab="native://communicate" />
      <ChannelList />
    </div>
  );
}
