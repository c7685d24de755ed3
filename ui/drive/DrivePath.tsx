import { Button } from 'antd';
import { Fragment } from 'react';
import { BackIcon } from '../icons';
import { useAppDispatch, useAppState } from '../store';
import { SHARED_DISKS } from '../store/drive';
import { loadSharedDisks, loadVolumeFiles } from '../store/driveActions';
import { useText } from '../texts';
import { useOwnText } from './texts';

/** The path of the open folder. A click on a part of it opens that folder. */
export function DrivePath() {
  const text = useText();
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const { volumes, volumeId = '', navpath } = useAppState(({ drive }) => drive);
  const disk = volumes.find(({ id, type }) => id === volumeId && type === 'public');

  const parts = navpath.split('/').filter(Boolean);
  const open = (path: string) => () => void dispatch(loadVolumeFiles(volumeId, path));
  const steps = [
    ...(disk || volumeId === SHARED_DISKS
      ? [{ name: text('publicVolume'), go: () => void dispatch(loadSharedDisks()) }]
      : [{ name: text('privateVolume'), go: open('/') }]),
    ...(disk ? [{ name: disk.name, go: open('/') }] : []),
    ...parts.map((name, depth) => ({ name, go: open(`/${parts.slice(0, depth + 1).join('/')}`) })),
  ];
  return (
    <nav className="drive-path">
      <Button
        type="text"
        size="small"
        title={ownText('back')}
        aria-label={ownText('back')}
        disabled={steps.length < 2}
        icon={<BackIcon width={16} height={16} color={steps.length < 2 ? '--Ic09' : '--Ic05'} />}
        onClick={steps.at(-2)?.go}
      />
      {steps.map(({ name, go }, depth) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a folder may lie in one of its own name
        <Fragment key={depth}>
          {depth > 0 && <i>/</i>}
          <button
            type="button"
            className="drive-step"
            title={name}
            aria-current={depth === steps.length - 1}
            onClick={go}
          >
            {name}
          </button>
        </Fragment>
      ))}
    </nav>
  );
}
