import { Spin } from 'antd';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { DepartmentIcon, FeedbackIcon, PersonalCardIcon } from '../../icons';
import { ModuleSearchBox } from '../../search';
import { useDepartment, useDirectoryName, usePerson } from '../../services/people';
import { useSession } from '../../services/session';
import { useAppDispatch, useAppState } from '../../store';
import { contactsLoad, contactsLoadRootDept, findTopContacts, initContactsDB } from '../../store/contactsActions';
import { useLocale, useText } from '../../texts';
import { NetworkAlert } from '../../widgets/NetworkAlert';
import { UserWatermark } from '../../widgets/UserWatermark';
import { DepartmentView } from './DepartmentView';
import { GroupChats } from './GroupChats';
import { TopContacts } from './TopContacts';
import './ContactsTab.css';

const signs = { organizationStructure: DepartmentIcon, chatGroup: FeedbackIcon, topContacts: PersonalCardIcon };
type Section = keyof typeof signs;

/** Says what keeps the directory from being up to date. If several things do, the first one is shown. */
function DirectoryState() {
  const text = useText();
  const dispatch = useAppDispatch();
  const network = useAppState(({ chat }) => chat.clientNetworkStatus);
  const { initState, initErrorCode } = useAppState(({ contacts }) => contacts);
  const alert = { apiType: 'api_tilo_all_contacts', onClick: () => void dispatch(initContactsDB()) };
  if (network === 100) return <NetworkAlert errorCode="client_network_disconnect" {...alert} />;
  if (network === 110) return <NetworkAlert errorCode="client_network_unavailable" {...alert} />;
  if (initState === 'error') return <NetworkAlert errorCode={initErrorCode} {...alert} />;
  return initState === 'start' ? (
    <p className="directory-loading" role="status">
      <Spin size="small" /> {text('loadingContacts')}...
    </p>
  ) : null;
}

/** The contacts: the directory, the user's groups, and the people whom they look up most. */
export function ContactsTab({ isShow }: { isShow: boolean }) {
  const text = useText();
  const locale = useLocale();
  const nameOf = useDirectoryName();
  const dispatch = useAppDispatch();
  const [section, setSection] = useState<Section>('organizationStructure');
  const { initState, openedDepts: path, rootDept } = useAppState(({ contacts }) => contacts);
  const hasChat = useAppState(({ tabs }) => tabs.navList.some(({ uri }) => uri === 'native://communicate'));
  const isMarked = useAppState(({ chat }) => Boolean(chat.configInfo?.EnableContactWatermark));
  const me = usePerson(useSession(({ profile }) => String(profile?.id ?? '')));
  const own = useDepartment(me?.org_id);

  // biome-ignore lint/correctness/useExhaustiveDependencies: names in another language are read anew
  useEffect(() => void (isShow && dispatch(contactsLoad())), [isShow, locale, dispatch]);
  const renew = useEffectEvent(() => {
    if (isShow) void dispatch(contactsLoad(path.at(-1)?.id));
  });
  const known = useRef(initState);
  useEffect(() => {
    if (initState !== known.current) renew();
    known.current = initState;
  }, [initState]);

  const shown = own ?? rootDept;
  const isOwn = section === 'organizationStructure' && path.at(-1)?.id === own?.id;
  const open = (section: Section) => {
    setSection(section);
    if (section === 'organizationStructure') void dispatch(contactsLoadRootDept());
    if (section === 'topContacts') void dispatch(findTopContacts());
  };
  const header = (key: Section) => {
    const Sign = signs[key];
    const isCurrent = section === key && !isOwn;
    return (
      <button type="button" className="row-button" aria-current={isCurrent} onClick={() => open(key)}>
        <Sign width={20} height={20} color={isCurrent ? '--Ic08' : '--Ic03'} />
        {text(key)}
      </button>
    );
  };
  return (
    <div className="contacts-tab">
      <nav className="side-list">
        <ModuleSearchBox tab="native://contact" />
        {header('organizationStructure')}
        {shown && (
          <button
            type="button"
            className="row-button own-department"
            aria-current={isOwn}
            title={nameOf(shown)}
            onClick={() => {
              setSection('organizationStructure');
              void dispatch(contactsLoad(shown.id));
            }}
          >
            {nameOf(shown)}
          </button>
        )}
        {hasChat && header('chatGroup')}
        {header('topContacts')}
      </nav>
      <main>
        <DirectoryState />
        <UserWatermark isDisplay={isMarked} style={{ flex: 1, minHeight: 0 }}>
          {section === 'organizationStructure' && <DepartmentView />}
          {section === 'chatGroup' && <GroupChats isShow={isShow} />}
          {section === 'topContacts' && <TopContacts />}
        </UserWatermark>
      </main>
    </div>
  );
}
