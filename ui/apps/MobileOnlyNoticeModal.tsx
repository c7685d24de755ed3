import { Button, QRCode } from 'antd';
import { useText } from '../texts';
import { BaseModal } from '../widgets/BaseModal';
import './MobileOnlyNoticeModal.css';

/** Says that an app only works on phones, and how to open it there. */
export function MobileOnlyNoticeModal({ address, onClose }: { address: string; onClose(): void }) {
  const text = useText();
  return (
    <BaseModal isOpen contentLabel={text('mobileAccessOnly')} className="phone-notice" onEscape={onClose}>
      <QRCode value={address} bgColor="#fff" color="#000" />
      <h2>{text('mobileAccessOnly')}</h2>
      <p>{text('scanAndAccess')}</p>
      <Button type="primary" onClick={onClose}>
        {text('sure')}
      </Button>
    </BaseModal>
  );
}
