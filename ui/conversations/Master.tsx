import { ModuleSearchBox } from '../search';
import { ChannelList } from './ChannelList';
import { useListUpdates } from './useListUpdates';
import './Master.css';

/** The column beside the open conversation: finding, beginning and choosing one. */
export function Master() {
  useListUpdates();
  return (
    <div className="conversations">
      <ModuleSearchBox tab="native://communicate" />
      <ChannelList />
    </div>
  );
}
