import { Button, Popover } from 'antd';
import { type ComponentType, useEffectEvent, useState } from 'react';
import { type IconProps, JobInfoIcon, LandlineIcon, MailIcon, PhoneIcon } from '../../icons';
import { database } from '../../services/database';
import type { DialogProps } from '../../services/dialogs';
import { logger } from '../../services/logger';
import { pointFor } from '../../services/menu';
import { describePerson, useDirectoryName, type VisitCardUser } from '../../services/people';
import { getUid } from '../../services/session';
import { Toast } from '../../services/toast';
import { useLoaded } from '../../services/useLoaded';
import { useAppDispatch, useAppState } from '../../store';
import { openPrivateChannelByUser } from '../../store/chat/openPrivateChannel';
import { useLocale, useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';
import { Dialog } from '../../widgets/Dialog';
import { Popup } from '../../widgets/Popup';
import { UserWatermark } from '../../widgets/UserWatermark';
import { PersonPresence } from '../PersonPresence';
import { CARD, placeCard } from './placeCard';
import './UserVisitCardModal.css';

const isMe = (id: string) => id === getUid();

/**
 * What the directory knows of a person; undefined while it is being loaded. Calls `onMissing` if the user may not see
 * them.
 */
function useDescription(id: string, onMissing: () => void) {
  const miss = useEffectEvent(onMissing);
  return useLoaded(
    async signal => {
      const user = await describePerson(id).catch(error => {
        logger.error('UserVisitCardModal', error);
        Toast.showTextWithKey('loadFailed');
      });
      if (signal.aborted) return undefined;
      if (!user) miss();
      else if (!isMe(id))
        database
          .execute('increaseContactClickCount', { contactId: id })
          .catch(error => logger.error('UserVisitCardModal', error));
      return user ?? undefined;
    },
    [id],
  );
}

function Line({ icon: Icon, label, value }: { icon: ComponentType<IconProps>; label?: string; value?: string | null }) {
  const text = useText();
  return (
    <li>
      <Icon width={16} height={16} color="--Ic05" isPointer={false} />
      <span>
        {label && <small>{label}</small>}
        {value || <i>{text('noInformationYet')}</i>}
      </span>
    </li>
  );
}

function Head({ user }: { user: VisitCardUser }) {
  const nameOf = useDirectoryName();
  const position = user.office || nameOf(user.depts.at(-1));
  return (
    <header>
      <span className="visit-card-face">
        <Avatar userId={user.id} username={user.name ?? ''} />
      </span>
      <div>
        <h2 title={nameOf(user)}>
          <span>{nameOf(user)}</span>
          <PersonPresence id={user.id} />
        </h2>
        {position && (
          <Popup>
            <Popover content={<p className="visit-card-position">{position}</p>} trigger="click" placement="bottomLeft">
              <button type="button">{position}</button>
            </Popover>
          </Popup>
        )}
      </div>
    </header>
  );
}

/** A person's card from the directory, shown beside the place of the click. */
export function UserVisitCardModal({ input, close }: DialogProps<'visitCard'>) {
  const text = useText();
  const nameOf = useDirectoryName();
  const isEnglish = useLocale() === 'en-US';
  const dispatch = useAppDispatch();
  const hasChat = useAppState(({ tabs }) => tabs.navList.some(({ uri }) => uri === 'native://communicate'));
  const isMarked = useAppState(({ chat }) => Boolean(chat.configInfo?.EnableContactWatermark));
  const [point] = useState(() => pointFor(input));
  const user = useDescription(input.id, close);
  if (!user) return null;

  const chat = async () => {
    if (isMe(user.id)) return Toast.showTextWithKey('selectOthersToCreateChat');
    close(true);
    await dispatch(openPrivateChannelByUser(user));
  };
  return (
    <Dialog
      open
      centered={false}
      label={nameOf(user)}
      closable={false}
      footer={null}
      mask={{ enabled: false, closable: true }}
      width={CARD.width}
      style={{ position: 'absolute', margin: 0, padding: 0, ...placeCard({ ...input, ...point }) }}
      className="visit-card"
      onCancel={() => close()}
    >
      <UserWatermark isDisplay={isMarked}>
        <Head user={user} />
        <ul>
          <Line icon={MailIcon} value={user.email} />
          <Line icon={PhoneIcon} value={user.mobile} />
          <Line icon={LandlineIcon} value={user.tel} />
        </ul>
        <ul>
          {user.newDepts.map(({ org_title, fullName, fullName_en }) => (
            <Line
              key={`${org_title} ${fullName}`}
              icon={JobInfoIcon}
              label={org_title || text('department')}
              value={(isEnglish && fullName_en) || fullName}
            />
          ))}
        </ul>
        {hasChat && (
          <Button className="visit-card-send" type="primary" size="large" block onClick={() => void chat()}>
            {text('sendMessages')}
          </Button>
        )}
      </UserWatermark>
    </Dialog>
  );
}
