import { useRef } from 'react';
import type { DialogProps } from '../../services/dialogs';
import { setMyLocalTenantConfig } from '../../services/session';
import { useText } from '../../texts';
import { BaseModal } from '../../widgets/BaseModal';
import { UpdateContent } from './UpdateContent';

/** Offers an update in a dialog of the main window. */
export function ClientUpdateModal({ close }: DialogProps<'update'>) {
  const text = useText();
  const later = useRef<HTMLButtonElement>(null);
  return (
    <BaseModal
      isOpen
      className="update-dialog"
      contentLabel={text('newVersion')}
      onEscape={() => later.current?.click()}
    >
      <UpdateContent
        later={later}
        leave={() => close()}
        ignore={() => {
          setMyLocalTenantConfig('modalLastShowTime', Date.now());
          close();
        }}
      />
    </BaseModal>
  );
}
