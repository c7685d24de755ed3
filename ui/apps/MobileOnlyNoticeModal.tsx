import { Button, QRCode } from 'antd';
import { useText } from '../texts';
import { BaseModal } from '../widgets/BaseModal';
import './MobileOnlyNoticeModal.css';

/** Says that an app only works on phones, and how to open it there. */
export function MobileOnlyNoticeModal({ address, onClose }: { address: string; onClose(): void }) {
  const text = useText();
  return (
    <BaseModal isOpen contentLabel={text('mobiles_access_only')} className="phone-notice" onEscape={onClose}>
      <QRCode value={address} bgColor="#fff" color="#000" />
      <h2>{text('mobiles_access_only')}</h2>
      <p>{text('scan_and_access')}</p>
      <Button type="primary" onClick={onClose}>
        {text('sure')}
      </Button>
    </BaseModal>
  );
}
