import type { DialogProps } from '../../services/dialogs';
import { setMyLocalTenantConfig } from '../../services/session';
import { useText } from '../../texts';
import { BaseModal } from '../../widgets/BaseModal';
import { UpdateContent } from './UpdateContent';

/** Offers an update in a dialog of the main window. */
export function ClientUpdateModal({ close }: DialogProps<'update'>) {
  const text = useText();
  return (
    <BaseModal isOpen className="update-dialog" contentLabel={text('newVersion')}>
      <UpdateContent
        leave={() => close()}
        ignore={() => {
          setMyLocalTenantConfig('modalLastShowTime', Date.now());
          close();
        }}
      />
    </BaseModal>
  );
}
