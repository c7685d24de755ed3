import { openDialog } from '../services/dialogs';
import { type MenuItem, openMenu } from '../services/menu';
import type { Work } from '../store';
import type { DriveItem } from '../store/drive';
import { isOwn } from '../store/drivePermissions';
import { storedText } from '../texts';
import { deleteItems, relocate } from './operations';

/** Opens the menu of an entry or a shared disk. */
export const openItemMenu =
  (item: DriveItem, place: { x: number; y: number }): Work<void> =>
  (dispatch, getState) => {
    const isDisk = item.type === 'public';
    const isDisabled = !(isDisk ? isOwn(item) : getState().drive.privileges.canWrite);
    const entry = (key: Parameters<typeof storedText>[0], run: () => unknown): MenuItem => ({
      text: storedText(key) ?? '',
      isDisabled,
      run: () => void run(),
    });
    openMenu(place, [
      ...(isDisk ? [entry('permissionSettings', () => openDialog('volumePermissions', { volume: item.id }))] : []),
      entry('rename', () => dispatch({ type: 'START_RENAME', renamedId: item.id })),
      ...(isDisk
        ? []
        : [
            entry('move', () => dispatch(relocate('move', [item]))),
            entry('copy', () => dispatch(relocate('copy', [item]))),
          ]),
      'line',
      entry('delete', () => dispatch(deleteItems([item]))),
    ]);
  };
