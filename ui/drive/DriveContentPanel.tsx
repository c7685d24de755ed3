import { useState } from 'react';
import { CreateDiskDialog } from './CreateDiskDialog';
import { DriveFileList } from './DriveFileList';
import { DrivePath } from './DrivePath';
import { DriveToolbar } from './DriveToolbar';

/** The open folder or the list of shared disks, with the toolbar. */
export function DriveContentPanel({ isHidden }: { isHidden: boolean }) {
  const [isListState, setListState] = useState(true);
  const [isCreatingDisk, setCreatingDisk] = useState(false);
  return (
    <section hidden={isHidden}>
      <DriveToolbar isListState={isListState} onListState={setListState} onCreateDisk={() => setCreatingDisk(true)} />
      <DrivePath />
      <DriveFileList isListState={isListState} />
      {isCreatingDisk && <CreateDiskDialog onClose={() => setCreatingDisk(false)} />}
    </section>
  );
}
