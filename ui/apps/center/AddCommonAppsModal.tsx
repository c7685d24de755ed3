import { Button, Spin } from 'antd';
import { useRef, useState } from 'react';
import { Toast } from '../../services/toast';
import { type LightApp, useAppDispatch, useAppState } from '../../store';
import { addCommonApp, MAX_COMMON_APPS } from '../../store/appCenterActions';
import { useText } from '../../texts';
import { AppPicture } from '../../widgets/AppPicture';
import { BaseModal } from '../../widgets/BaseModal';
import { CloseButton } from '../../widgets/CloseButton';
import { HighlightText } from '../../widgets/HighlightText';
import { SearchInput } from '../../widgets/SearchInput';
import { useOwnText } from '../texts';
import { ScrollSpyNav } from './ScrollSpyNav';
import './AddCommonAppsModal.css';

interface AppListCellProps {
  app: LightApp;
  keyword: string;
  isAdded: boolean;
  isFull: boolean;
  onAdd(): void;
}

const AppListCell = ({ app, keyword, isAdded, isFull, onAdd }: AppListCellProps) => {
  const text = useText();
  return (
    <li className="add-apps-row">
      <span className="add-apps-picture">
        <AppPicture src={app.ico} />
      </span>
      <div>
        <b>
          <HighlightText text={app.app_name ?? ''} keyword={keyword} />
        </b>
        <small>{app.note}</small>
      </div>
      <Button size="small" disabled={isAdded || isFull} onClick={onAdd}>
        {text(isAdded ? 'added' : 'add')}
      </Button>
    </li>
  );
};

/** Lets the user choose apps for their own list from all apps. */
export function AddCommonAppsModal({ onClose, onEdit }: { onClose(): void; onEdit(): void }) {
  const text = useText();
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const scroller = useRef<HTMLDivElement>(null);
  const [keyword, setKeyword] = useState('');
  const { appList, commonAppList = [], addCommonAppState } = useAppState(state => state.appCenter);
  const added = new Set(commonAppList.map(({ id }) => id));

  const add = async (app: LightApp) => {
    if ((await dispatch(addCommonApp(app.id))) === '1') Toast.showTextWithKey('errorOccurred');
  };
  const sections = appList.flatMap(({ categoryID, categoryName, appList }) => {
    const found = appList.filter(({ app_name }) => app_name?.includes(keyword));
    const title = categoryName || ownText('uncategorised');
    const content = (
      <>
        <h3 className="rows-title">{title}</h3>
        <ul>
          {found.map(app => (
            <AppListCell
              key={app.id}
              app={app}
              keyword={keyword}
              isAdded={added.has(app.id)}
              isFull={commonAppList.length >= MAX_COMMON_APPS}
              onAdd={() => void add(app)}
            />
          ))}
        </ul>
      </>
    );
    return found.length ? { key: categoryID, title, content } : [];
  });
  return (
    <BaseModal isOpen contentLabel={text('addCommonApps')} className="add-apps" onEscape={onClose}>
      <Spin spinning={addCommonAppState === 'start'}>
        <header className="apps-dialog-head">
          <h2>{text('addCommonApps')}</h2>
          <CloseButton onClick={onClose} />
        </header>
        <div className="add-apps-top">
          <SearchInput onChange={setKeyword} />
          <div className="add-apps-chosen">
            <span>{text('added')}：</span>
            {commonAppList.slice(0, MAX_COMMON_APPS).map(app => (
              <span key={app.id} title={app.app_name ?? ''} className="add-apps-chosen-one">
                <AppPicture src={app.ico} />
              </span>
            ))}
            {commonAppList.length > MAX_COMMON_APPS && (
              <Button size="small" aria-label={text('manage')} onClick={onEdit}>
                …
              </Button>
            )}
            <Button type="link" size="small" onClick={onEdit}>
              {text('manage')}
            </Button>
          </div>
        </div>
        <div ref={scroller} className="add-apps-scroller">
          {sections.length ? (
            <ScrollSpyNav sections={sections} container={scroller} />
          ) : (
            <p className="apps-dialog-empty">{text('noApps')}</p>
          )}
        </div>
      </Spin>
    </BaseModal>
  );
}
