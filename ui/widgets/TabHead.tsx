import { Button } from 'antd';
import { SearchIcon, StartGroupChatIcon } from '../icons';
import { openDialog, type SearchTabKey } from '../services/dialogs';
import { useSession } from '../services/session';
import { useText } from '../texts';
import './TabHead.css';

/** Above the list of a tab: finds something, and begins a conversation. `tab`: what is looked for first. */
export function TabHead({ tab }: { tab?: SearchTabKey }) {
  const text = useText();
  const hasPeople = useSession(({ config }) => config.enable_contacts === 1);
  return (
    <div className="tab-head">
      <Button
        icon={<SearchIcon width={16} height={16} color="--Ic06" />}
        onClick={() => void openDialog('globalSearch', { tab })}
      >
        {text('search')}
      </Button>
      {hasPeople && (
        <Button
          aria-label={text('newChat')}
          title={text('newChat')}
          icon={<StartGroupChatIcon width={16} height={16} color="--Ic05" />}
          onClick={() => void openDialog('createChat', {})}
        />
      )}
    </div>
  );
}
