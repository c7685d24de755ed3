import { Button, Progress, Spin } from 'antd';
import { type Ref, useEffect, useState } from 'react';
import { desktop } from '../../../desktop/page';
import type { UpdateState } from '../../../shared/contract';
import { logger } from '../../services/logger';
import { UpgradeManager } from '../../services/upgradeManager';
import { WindowManager } from '../../services/windowManager';
import { useLocale, useText } from '../../texts';
import { StateMark } from '../../widgets/StateMark';
import { ReleaseNoteList } from './ReleaseNoteList';
import { useRefusal } from './refusals';
import './UpdateContent.css';

const DOWNLOADING = 'UPDATE_DOWNLOADING_';
/** In these states only the result is shown, with its sign. */
const marks: Partial<Record<string, 'success' | 'error'>> = { UPDATE_NOT_AVAILABLE: 'success', UPDATE_ERROR: 'error' };

interface UpdateContentProps {
  /** Postpones the update. Only given in the main window's dialog. */
  ignore?: () => void;
  /** Closes the dialog; if missing, the window is closed. */
  leave?: () => void;
  /** The button that postpones the update, as long as there is one. */
  later?: Ref<HTMLButtonElement>;
}

/** Offers an update: shows what is new, downloads it and installs it. */
export function UpdateContent({ ignore, leave = () => WindowManager.close(), later }: UpdateContentProps) {
  const text = useText();
  const refusalOf = useRefusal();
  const locale = useLocale();
  const [lastState, setState] = useState<UpdateState | 'UPDATE_AVAILABLE'>('CHECKING_FOR_UPDATE');
  const [message, setMessage] = useState('');
  const { serverVersion: version, upgradeType, changelog } = UpgradeManager;
  const isOptional = upgradeType === 1;

  async function check() {
    setState('CHECKING_FOR_UPDATE');
    try {
      // The main window has just asked the server.
      if (UpgradeManager.serverVersion === null && !(await UpgradeManager.checkVersion(locale)))
        throw new Error('no answer');
      setState(UpgradeManager.upgradeType > 0 ? 'UPDATE_AVAILABLE' : 'UPDATE_NOT_AVAILABLE');
    } catch (error) {
      logger.warn('checkVersion', error);
      setState('UPDATE_ERROR');
    }
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, whatever language the window changes to
  useEffect(() => {
    void check();
    return UpgradeManager.removeRegister;
  }, []);

  function download() {
    if (UpgradeManager.upgradeType <= 0) return void check();
    setState(`${DOWNLOADING}0`);
    UpgradeManager.startDownload(); // first: whoever listens hears at once how far it is
    UpgradeManager.listen(({ state, message = '' }) => {
      setState(state);
      setMessage(message);
    });
  }
  const laterDeal = () => (isOptional && ignore ? ignore() : WindowManager.close());

  const buttons: Partial<Record<string, { label: string; run(): void }[]>> = {
    UPDATE_AVAILABLE: [
      ...(isOptional ? [{ label: text('remindNextTime'), run: laterDeal }] : []),
      { label: text('updateNow'), run: download },
    ],
    UPDATE_DOWNLOADED: [
      { label: text('later'), run: laterDeal },
      { label: text('installAndRestart'), run: UpgradeManager.quitAndInstall },
    ],
    UPDATE_NOT_AVAILABLE: [{ label: text('ok'), run: leave }],
    // A failed update can always be postponed, so that people can go on working.
    UPDATE_ERROR: [
      { label: text('later'), run: isOptional && ignore ? ignore : leave },
      { label: text('retry'), run: download },
    ],
  };

  const percentage = lastState.startsWith(DOWNLOADING) ? lastState.slice(DOWNLOADING.length) : undefined;
  const newVersion = version === '0.0.1' ? '' : version;
  const titles: Partial<Record<string, string>> = {
    UPDATE_AVAILABLE: text('newVersionAvailable', { version }),
    UPDATE_NOT_AVAILABLE: text('upToDate'),
    UPDATE_DOWNLOADED: text('newVersionDownloaded', { version }),
    UPDATE_ERROR: text('versionUpdateError'),
  };
  const title = percentage === undefined ? titles[lastState] : `${text('newVersion')} ${newVersion}`;
  const notes = changelog?.split(/\r?\n/).filter(line => line.trim()) ?? [];
  const mark = marks[lastState];
  const hasNotes = notes.length > 0 && !mark;

  return (
    <div className="update">
      <header data-title-strip>
        <svg viewBox="0 0 64 64" aria-hidden="true">
          <path d="M32 9 52 20.5v23L32 55l-5.5-3.2L16 56l1.8-9.2L12 43.5v-23z" />
          <path d="M20 24h24M32 24v19" />
        </svg>
        <strong>Tessaly</strong> {desktop.facts.version}
      </header>
      <div className={`update-body ${mark ? 'update-face' : ''}`} aria-live="polite">
        {mark && <StateMark kind={mark} />}
        {title && <h1>{title}</h1>}
        {lastState === 'UPDATE_ERROR' && <p>{refusalOf(message)}</p>}
        {lastState === 'CHECKING_FOR_UPDATE' && !hasNotes && <Spin />}
        {hasNotes && <ReleaseNoteList notes={notes} />}
      </div>
      <footer>
        {lastState === 'CHECKING_FOR_UPDATE' && <p>{text('checkingUpdate')}...</p>}
        {percentage !== undefined && (
          <>
            <Progress percent={Number(percentage)} showInfo={false} size="small" />
            <p>{text('downloadProgress', { percentage })}</p>
          </>
        )}
        {buttons[lastState]?.map(({ label, run }, index, all) => (
          <Button
            key={label}
            ref={index < all.length - 1 ? later : undefined}
            type={index === all.length - 1 ? 'primary' : 'default'}
            onClick={run}
          >
            {label}
          </Button>
        ))}
      </footer>
    </div>
  );
}
