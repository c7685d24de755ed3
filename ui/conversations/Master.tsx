import { Button } from 'antd';
import { SearchIcon, StartGroupChatIcon } from '../icons';
import { openDialog } from '../services/dialogs';
import { useText } from '../texts';
import { ChannelList } from './ChannelList';
import { useConversationText } from './texts';
import { useListUpdates } from './useListUpdates';
import './Master.css';

/** The column beside the open conversation: finding, beginning and choosing one. */
export function Master() {
  const text = useText();
  const ownText = useConversationText();
  useListUpdates();
  return (
    <div className="conversations">
      <div className="conversations-head">
        <Button
          icon={<SearchIcon width={16} height={16} color="--Ic06" />}
          onClick={() => void openDialog('globalSearch', {})}
        >
          {text('search')}
        </Button>
        <Button
          aria-label={ownText('startChat')}
          title={ownText('startChat')}
          icon={<StartGroupChatIcon width={16} height={16} color="--Ic05" />}
          onClick={() => void openDialog('createChat', {})}
        />
      </div>
      <ChannelList />
    </div>
  );
}
