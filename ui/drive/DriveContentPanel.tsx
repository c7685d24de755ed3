import { useState } from 'react';
import { useAppDispatch, useAppState } from '../store';
import { SHARED_DISKS } from '../store/drive';
import { useFileDrop } from '../widgets/useFileDrop';
import { CreateDiskDialog } from './CreateDiskDialog';
import { DriveFileList } from './DriveFileList';
import { DrivePath } from './DrivePath';
import { DriveToolbar } from './DriveToolbar';
import { uploadFiles } from './operations';

/** The open folder or the list of shared disks, with the toolbar. */
export function DriveContentPanel({ isHidden }: { isHidden: boolean }) {
  const [isListState, setListState] = useState(true);
  const [isCreatingDisk, setCreatingDisk] = useState(false);
  const dispatch = useAppDispatch();
  const isFolder = useAppState(({ drive }) => drive.volumeId !== SHARED_DISKS);
  // Files can be dropped anywhere, also on the buttons.
  const { isDropping, dropArea } = useFileDrop(isFolder, files => void dispatch(uploadFiles(files)));
  return (
    <section hidden={isHidden} className={isDropping ? 'is-dropping' : undefined} {...dropArea}>
      <DriveToolbar isListState={isListState} onListState={setListState} onCreateDisk={() => setCreatingDisk(true)} />
      <DrivePath />
      <DriveFileList isListState={isListState} />
      {isCreatingDisk && <CreateDiskDialog onClose={() => setCreatingDisk(false)} />}
    </section>
  );
}
