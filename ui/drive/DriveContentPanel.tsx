import { type DragEvent, useState } from 'react';
import { useAppDispatch, useAppState } from '../store';
import { SHARED_DISKS } from '../store/drive';
import { CreateDiskDialog } from './CreateDiskDialog';
import { DriveFileList } from './DriveFileList';
import { DrivePath } from './DrivePath';
import { DriveToolbar } from './DriveToolbar';
import { uploadFiles } from './operations';

/** Takes files that are dropped anywhere on the open folder, its buttons included. */
function useDropping() {
  const dispatch = useAppDispatch();
  const isFolder = useAppState(({ drive }) => drive.volumeId !== SHARED_DISKS);
  const [isDropping, setDropping] = useState(false);
  return {
    className: isDropping ? 'is-dropping' : undefined,
    onDragOver(event: DragEvent) {
      if (!isFolder || !event.dataTransfer.types.includes('Files')) return;
      event.preventDefault();
      setDropping(true);
    },
    onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
      if (!currentTarget.contains(relatedTarget as Node | null)) setDropping(false);
    },
    onDrop(event: DragEvent) {
      if (!isDropping) return;
      event.preventDefault();
      setDropping(false);
      void dispatch(uploadFiles([...event.dataTransfer.files]));
    },
  };
}

/** The open folder or the list of shared disks, with the toolbar. */
export function DriveContentPanel({ isHidden }: { isHidden: boolean }) {
  const [isListState, setListState] = useState(true);
  const [isCreatingDisk, setCreatingDisk] = useState(false);
  return (
    <section hidden={isHidden} {...useDropping()}>
      <DriveToolbar isListState={isListState} onListState={setListState} onCreateDisk={() => setCreatingDisk(true)} />
      <DrivePath />
      <DriveFileList isListState={isListState} />
      {isCreatingDisk && <CreateDiskDialog onClose={() => setCreatingDisk(false)} />}
    </section>
  );
}
