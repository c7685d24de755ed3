import { ModuleSearchBox } from '../search';
import { ChannelList } from './ChannelList';
import { useListUpdates } from './useListUpdates';

/** The column beside the open conversation: finding, beginning and choosing one. */
export function Master() {
  useListUpdates();
  return (
    <div className="side-list">
      <ModuleSearchBox tab="native://communicate" />
      <ChannelList />
    </div>
  );
}
