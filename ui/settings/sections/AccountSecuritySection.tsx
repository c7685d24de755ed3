import { Button } from 'antd';
import { useDirectoryName, usePerson } from '../../services/people';
import { useSession } from '../../services/session';
import { useAppState } from '../../store';
import { useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';
import type { SectionProps } from '../AppSettingPage';
import { Row } from './Row';

export function AccountSecuritySection({ onChangePassword }: SectionProps) {
  const text = useText();
  const { id = '', first_name = '', last_name = '' } = useSession(session => session.profile) ?? {};
  const mayChangePassword = useAppState(({ contacts }) => contacts.loggedInUserProfile?.display?.showModifyPsd === 1);
  const name = useDirectoryName()(usePerson(String(id))) || first_name + last_name;
  return (
    <>
      <h2>{text('myAccount')}</h2>
      <div className="settings-account">
        <div>
          <Avatar userId={String(id)} username={name} />
        </div>
        {name}
      </div>
      {mayChangePassword && (
        <Row title={text('accountAndSecurity')} note={text('accountAndSecurityDescription')}>
          <Button onClick={onChangePassword}>{text('changePassword')}</Button>
        </Row>
      )}
    </>
  );
}
