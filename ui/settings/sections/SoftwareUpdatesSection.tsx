import { Button, Checkbox } from 'antd';
import { useEffect, useState } from 'react';
import type { UpdateState } from '../../../shared/contract';
import { WebRefreshIcon } from '../../icons';
import { logger } from '../../services/logger';
import { setMyLocalTenantConfig } from '../../services/session';
import { Toast } from '../../services/toast';
import { UpgradeManager } from '../../services/upgradeManager';
import { UsageStatistics } from '../../services/usageStatistics';
import { useLocale, useText } from '../../texts';
import { useWork } from '../../widgets/useWork';
import type { SectionProps } from '../AppSettingPage';
import { useOwnText } from '../texts';
import { useRefusal } from '../updates/refusals';
import { Row } from './Row';

const DOWNLOADING = 'UPDATE_DOWNLOADING_';

/** The running version, and a button to update it. */
function VersionRow({ newVersion }: Pick<SectionProps, 'newVersion'>) {
  const text = useText();
  const ownText = useOwnText();
  const refusalOf = useRefusal();
  const locale = useLocale();
  const [state, setState] = useState<UpdateState | ''>(UpgradeManager.lastState);
  const [isAsking, setAsking] = useState(false);

  const follow = () =>
    UpgradeManager.listen(({ state, message = '' }) => {
      setState(state);
      if (state === 'UPDATE_ERROR') Toast.showError(refusalOf(message) || text('versionUpdateError'));
      if (state === 'UPDATE_NOT_AVAILABLE') Toast.showError(text('upToDate'));
    });
  // biome-ignore lint/correctness/useExhaustiveDependencies: an update that was begun before the page was opened
  useEffect(() => {
    if (UpgradeManager.isWorking()) follow();
  }, []);

  function download() {
    setState(`${DOWNLOADING}0`);
    UpgradeManager.startDownload(); // first: whoever listens hears at once how far it is
    follow();
  }
  async function check() {
    setAsking(true);
    UsageStatistics.sendPv({ functionID: 'checkVersion', functionType: 'setting' });
    try {
      const reply = await UpgradeManager.checkVersion(locale);
      if (!reply) throw new Error('no answer');
      if (reply.hasFailed) Toast.showError(ownText('did-not-start'));
      else if (reply.statusCode === 0) Toast.show(text('upToDate'));
      else {
        // Otherwise the main window would offer it again as soon as the user comes back from there.
        if (reply.statusCode === 1) setMyLocalTenantConfig('modalLastShowTime', Date.now());
        UpgradeManager.showUpgradeWindow();
      }
    } catch (error) {
      logger.warn('checkVersion', error);
      Toast.showError(text('requestFailed'));
    }
    setAsking(false);
  }

  const title = newVersion
    ? `${text('newVersionFound')}: ${newVersion.latestVersion}`
    : `${text('latestVersion')}${locale === 'zh-CN' ? '：' : ': '}${UpgradeManager.currentVersion}`;
  const percentage = state.startsWith(DOWNLOADING) ? state.slice(DOWNLOADING.length) : undefined;
  return (
    <Row title={title}>
      {state === 'UPDATE_DOWNLOADED' ? (
        <Button type="primary" onClick={UpgradeManager.quitAndInstall}>
          {ownText('restart')}
        </Button>
      ) : state === 'CHECKING_FOR_UPDATE' ? (
        <Button loading>{text('checkingUpdate')}...</Button>
      ) : percentage !== undefined ? (
        <Button disabled>{ownText('downloaded', { percentage })}</Button>
      ) : newVersion ? (
        <Button type="primary" onClick={download}>
          {text('updateNow')}
        </Button>
      ) : (
        <Button
          loading={isAsking}
          icon={<WebRefreshIcon width={14} height={14} color="--Ic04" />}
          onClick={() => void check()}
        >
          {text('checkUpdate')}
        </Button>
      )}
    </Row>
  );
}

/** Whether the user gets new versions earlier than others. */
function ExperienceProgram() {
  const text = useText();
  const [isIn, setIn] = useState(false);
  useEffect(() => {
    void UpgradeManager.checkJoinExperiencePlanRequest().then(reply => setIn(reply?.state === 1));
  }, []);
  const [, change] = useWork(async (isWanted: boolean) => {
    setIn(isWanted);
    if (await UpgradeManager.joinExperiencePlanRequest(isWanted ? 1 : 0)) return;
    setIn(!isWanted);
    Toast.showError(text('requestFailed'));
  });
  return (
    <Checkbox className="settings-tick" checked={isIn} onChange={({ target }) => void change(target.checked)}>
      {text('joinUserExperienceProgram')}
      <p>{text('joinUserExperienceProgramHint')}</p>
    </Checkbox>
  );
}

export function SoftwareUpdatesSection({ newVersion }: SectionProps) {
  const text = useText();
  return (
    <>
      <h2>{text('softwareUpdates')}</h2>
      <VersionRow newVersion={newVersion} />
      <ExperienceProgram />
      {newVersion && <Row title={text('updateDetails')} note={newVersion.changelog} />}
    </>
  );
}
