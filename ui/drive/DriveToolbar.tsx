import { Button, Segmented } from 'antd';
import { useRef } from 'react';
import { GridViewIcon, ListViewIcon } from '../icons';
import { openDialog } from '../services/dialogs';
import type { VolumeFile } from '../services/servers';
import { useAppDispatch, useAppState } from '../store';
import { NEW_FOLDER, SHARED_DISKS, selectedItems } from '../store/drive';
import { refreshVolume } from '../store/driveActions';
import { isOwn } from '../store/drivePermissions';
import { type MessageKey, useText } from '../texts';
import { deleteItems, downloadFiles, relocate, uploadFiles } from './operations';
import { useOwnText } from './texts';

interface DriveToolbarProps {
  isListState: boolean;
  onListState(isListState: boolean): void;
  onCreateDisk(): void;
}

/** The buttons for the open folder and the selected entries. */
export function DriveToolbar({ isListState, onListState, onCreateDisk }: DriveToolbarProps) {
  const text = useText();
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const drive = useAppState(state => state.drive);
  const picker = useRef<HTMLInputElement>(null);
  const selected = selectedItems(drive);
  const [only] = selected.length === 1 ? selected : [];
  const { canRead, canWrite } = drive.privileges;

  const tool = (key: MessageKey, isEnabled: boolean, run: () => unknown, type?: 'primary') => (
    <Button key={key} type={type} disabled={!isEnabled} onClick={() => void run()}>
      {text(key)}
    </Button>
  );
  const view = (Icon: typeof ListViewIcon, title: string) => (
    <Icon width={16} height={16} color="--Ic05" role="img" title={title} aria-label={title} />
  );
  const refresh = tool('refresh', true, () => dispatch(refreshVolume()));
  const rename = () => only && dispatch({ type: 'START_RENAME', renamedId: only.id });

  const tools = () => {
    if (drive.volumeId === SHARED_DISKS)
      return (
        <>
          {selected.length
            ? tool('permissionSettings', Boolean(only && isOwn(only)), () =>
                openDialog('volumePermissions', { volume: only?.id ?? '' }),
              )
            : tool('createSharedDisk', true, onCreateDisk, 'primary')}
          {refresh}
        </>
      );
    if (selected.length)
      return (
        <>
          {tool('download', canRead && selected.every(({ type }) => type === 'regular'), () =>
            dispatch(downloadFiles(selected as VolumeFile[])),
          )}
          {tool('rename', canWrite && Boolean(only), rename)}
          {tool('move', canWrite, () => dispatch(relocate('move', selected)))}
          {tool('copy', canWrite, () => dispatch(relocate('copy', selected)))}
          <span className="drive-gap" />
          {tool('delete', canWrite, () => dispatch(deleteItems(selected)))}
        </>
      );
    return (
      <>
        {tool('uploadFile', canWrite, () => picker.current?.click(), 'primary')}
        {tool('createFolder', canWrite, () => dispatch({ type: 'START_RENAME', renamedId: NEW_FOLDER }))}
        {refresh}
      </>
    );
  };

  return (
    <div className="drive-tools" role="toolbar" aria-label={text('cloudDrive')}>
      {tools()}
      <input
        ref={picker}
        type="file"
        multiple
        hidden
        onChange={({ target }) => {
          void dispatch(uploadFiles([...(target.files ?? [])]));
          target.value = ''; // otherwise choosing the same file again would have no effect
        }}
      />
      <Segmented
        aria-label={ownText('view')}
        value={isListState}
        options={[
          { value: true, icon: view(ListViewIcon, ownText('listView')) },
          { value: false, icon: view(GridViewIcon, ownText('gridView')) },
        ]}
        onChange={onListState}
      />
    </div>
  );
}
