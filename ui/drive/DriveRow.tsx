import { Button, Checkbox } from 'antd';
import { type MouseEvent, memo } from 'react';
import { shownName } from '../../shared/records';
import { DownloadIcon, MoreActionsIcon } from '../icons';
import { useDirectoryName, usePerson } from '../services/people';
import { dateAndClock } from '../services/utils/dates';
import { transferFileSize } from '../services/utils/files';
import { useAppDispatch, useAppState } from '../store';
import { type DriveItem, isInSharedDisk, isMarkedBy } from '../store/drive';
import { selectFile } from '../store/driveActions';
import { useLocale, useText } from '../texts';
import { FilePicture } from '../widgets/FilePicture';
import { openItemMenu } from './itemMenu';
import { downloadFiles, openFolder } from './operations';
import { pictureOf } from './pictureOf';
import { useOwnText } from './texts';

function sizeOf(item: DriveItem) {
  if (item.type === 'directory') return '-';
  if (item.size === undefined) return '---';
  const size = transferFileSize(item.size);
  return item.type === 'public' ? `${size} / ${transferFileSize(item.quota?.total)}` : size;
}

function Owner({ id }: { id?: string }) {
  const name = useDirectoryName()(usePerson(id)) || id;
  return (
    <span className="drive-fact drive-owner" title={name}>
      {name}
    </span>
  );
}

/** An entry of the open folder or a shared disk, as a line or as a picture. */
export const DriveRow = memo(({ item }: { item: DriveItem }) => {
  const text = useText();
  const ownText = useOwnText();
  const locale = useLocale();
  const dispatch = useAppDispatch();
  const isSelected = useAppState(({ drive }) => drive.fileSelections.has(item.id));
  const areSeveralSelected = useAppState(({ drive }) => drive.fileSelections.size > 1);
  const canRead = useAppState(({ drive }) => drive.privileges.canRead);
  const hasOwners = useAppState(({ drive }) => isInSharedDisk(drive));
  const isMarked = useAppState(({ drive }) => isMarkedBy(drive, item));
  const { id, lastUpdate } = item;
  const name = shownName(item.name);
  const isFile = item.type === 'regular';

  // Ignores the second click of a double click, which may hit what the first one has opened.
  const open = ({ detail }: MouseEvent) => detail < 2 && void dispatch(openFolder(item));
  const click = (event: MouseEvent) => {
    const target = event.target as Element;
    if (target.closest('button, label') || event.detail > 1) return;
    if (isFile || event.shiftKey || event.ctrlKey || event.metaKey) dispatch(selectFile(id, event.shiftKey));
    else if (target.closest('.drive-picture')) open(event);
  };
  const openMenu = (event: MouseEvent) => dispatch(openItemMenu(item, event.nativeEvent));
  return (
    // biome-ignore lint/a11y: the box and the buttons in it do the same for the keyboard
    <div
      className={`drive-row ${isSelected ? 'is-selected' : ''} ${isMarked ? 'is-marked' : ''}`}
      onClick={click}
      onContextMenu={areSeveralSelected ? undefined : openMenu}
    >
      <Checkbox
        checked={isSelected}
        aria-label={name}
        onChange={({ nativeEvent }) => dispatch(selectFile(id, (nativeEvent as PointerEvent).shiftKey))}
      />
      <span className="drive-picture">
        <FilePicture kind={pictureOf(item)} />
      </span>
      {isFile ? (
        <span className="drive-name" title={name}>
          {name}
        </span>
      ) : (
        <button type="button" className="drive-name" title={name} onClick={open}>
          {name}
        </button>
      )}
      {hasOwners && <Owner id={item.owner} />}
      <time className="drive-fact">{lastUpdate && dateAndClock(lastUpdate, locale)}</time>
      <span className="drive-fact">{sizeOf(item)}</span>
      <span className="drive-actions">
        {isFile && canRead && (
          <Button
            type="text"
            size="small"
            title={text('download')}
            aria-label={`${text('download')} ${name}`}
            icon={<DownloadIcon width={16} height={16} color="--Ic05" />}
            onClick={() => void dispatch(downloadFiles([item]))}
          />
        )}
        {!areSeveralSelected && (
          <Button
            type="text"
            size="small"
            title={ownText('more')}
            aria-label={`${ownText('more')} ${name}`}
            icon={<MoreActionsIcon width={16} height={16} color="--Ic05" />}
            onClick={openMenu}
          />
        )}
      </span>
    </div>
  );
});
