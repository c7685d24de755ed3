import { Button, Checkbox, Select } from 'antd';
import type { CSSProperties } from 'react';
import { desktop } from '../../../desktop/page';
import type { AppLocale, AppTheme } from '../../../shared/records';
import { DropdownExpandIcon } from '../../icons';
import { openDialog } from '../../services/dialogs';
import { setMyLocalTenantConfig, useSession } from '../../services/session';
import { LocalStoreManager } from '../../services/stores/localStoreManager';
import { Toast } from '../../services/toast';
import { WindowManager } from '../../services/windowManager';
import { useLocale, useText } from '../../texts';
import { applyTheme, themeColors, useAppTheme } from '../../theme';
import { Popup } from '../../widgets/Popup';
import { Row } from './Row';

const themes = { light: 'moonWhite', green: 'ecologicalGreen', dark: 'obsidianBlack' } as const;

function changeTheme(appTheme: AppTheme) {
  localStorage.setItem('appTheme', appTheme);
  applyTheme(appTheme);
  desktop.tell('changeTheme', { appTheme });
}

/** The choice of a theme. Each is shown as a small window in its colours. */
function Appearance() {
  const text = useText();
  const shown = useAppTheme();
  return (
    <fieldset className="settings-themes">
      <legend>{text('appearance')}</legend>
      {(Object.keys(themes) as AppTheme[]).map(theme => (
        <label key={theme} title={text(themes[theme])}>
          <input type="radio" name="theme" checked={theme === shown} onChange={() => changeTheme(theme)} />
          <span className="settings-theme" style={themeColors[theme] as CSSProperties} aria-hidden="true">
            <i />
            <i />
            <i>
              <b />
              <b />
              <b />
            </i>
          </span>
          {text(themes[theme])}
        </label>
      ))}
    </fieldset>
  );
}

const languages: { value: AppLocale; label: string }[] = [
  { value: 'zh-CN', label: '简体中文' },
  { value: 'en-US', label: 'English' },
];

function changeLocale(lang: AppLocale) {
  localStorage.setItem('lang', lang);
  desktop.tell('changeLocale', { lang });
}

/** Clears the caches and restarts the program, signed out, even if something couldn't be cleared. */
async function clearAllCaches(notice: string) {
  if ((await desktop.call('leaveViews', {})) === false) return; // something isn't saved
  Toast.showLoading(notice, 'clear-caches');
  LocalStoreManager.clearAllCaches();
  await desktop.call('cleanCache', { type: 'all' });
}

export function GeneralSettingSection() {
  const text = useText();
  const locale = useLocale();
  const { downloadDir = '', fileAutomaticDownload } = useSession(session => session.config);

  async function changeFolder() {
    const folder = await desktop.call('chooseFolder', { title: text('changeFolder'), folder: downloadDir });
    if (folder) setMyLocalTenantConfig('downloadDir', folder);
  }
  async function clearWebCache() {
    await desktop.call('cleanCache', { type: 'web' });
    Toast.showSuccess(text('webCacheCleared'));
  }
  const clear = (kind: 'all' | 'web', work: () => Promise<unknown>) =>
    void openDialog('confirm', {
      title: text(kind === 'all' ? 'clearAllCacheQuestion' : 'clearWebCacheQuestion'),
      message: text(kind === 'all' ? 'clearAllCacheWarning' : 'clearWebCacheWarning'),
      danger: kind === 'all',
      work,
    });

  return (
    <>
      <h2>{text('general')}</h2>
      <Appearance />
      <Row title={text('displayLanguage')}>
        <Popup>
          <Select<AppLocale>
            aria-label={text('displayLanguage')}
            aria-description={languages.find(({ value }) => value === locale)?.label}
            value={locale}
            onChange={changeLocale}
            suffixIcon={<DropdownExpandIcon width={12} height={12} color="--Ic07" />}
            options={languages}
          />
        </Popup>
      </Row>
      <Checkbox
        className="settings-tick"
        checked={Boolean(fileAutomaticDownload)}
        onChange={({ target }) => setMyLocalTenantConfig('fileAutomaticDownload', target.checked)}
      >
        {text('automaticFileDownload')}
        <p>{text('automaticFileDownloadHint')}</p>
      </Checkbox>
      <Row title={text('storagePath')} note={downloadDir}>
        <Button onClick={() => WindowManager.openFileFolder(downloadDir, '')}>{text('openFolder')}</Button>
        <Button onClick={() => void changeFolder()}>{text('changeFolder')}</Button>
      </Row>
      <Row title={text('clearCache')} />
      <Row note={text('clearWebCacheHint')}>
        <Button onClick={() => clear('web', clearWebCache)}>{text('clearWebCache')}</Button>
      </Row>
      <Row note={text('clearAllCacheHint')}>
        <Button danger onClick={() => clear('all', () => clearAllCaches(text('clearingCache')))}>
          {text('clearAllCache')}
        </Button>
      </Row>
    </>
  );
}
