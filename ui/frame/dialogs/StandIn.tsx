import { Button } from 'antd';
import type { OpenDialog } from '../../services/dialogs';
import { BaseModal } from '../../widgets/BaseModal';

/** Says what will stand here and what it was opened with. Whoever builds the dialog exports it in place of this. */
export function StandIn({ name, input, close }: OpenDialog) {
  return (
    <BaseModal isOpen contentLabel={name} onEscape={() => close()}>
      <div style={{ width: 400, padding: 24 }}>
        <p>The dialog “{name}” isn’t built yet. It was opened with:</p>
        <pre style={{ maxHeight: 240, overflow: 'auto' }}>{JSON.stringify(input, null, 2)}</pre>
        <Button onClick={() => close()}>OK</Button>
      </div>
    </BaseModal>
  );
}
