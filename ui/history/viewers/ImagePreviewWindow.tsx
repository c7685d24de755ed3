import { useState } from 'react';
import { copyPicture } from '../../services/copyPicture';
import { logger } from '../../services/logger';
import { saveAs } from '../../services/saveAs';
import { Toast } from '../../services/toast';
import { isOnDisk } from '../../services/transfers';
import type { WindowView } from '../../services/windowManager';
import { useWindowTitle } from '../../widgets/useWindowTitle';
import { useOwnText } from '../texts';
import { PictureViewer } from './PictureViewer';

async function handleCopy(address: string) {
  const path = address.replace(/^file:\/\/\//, '');
  try {
    if (!path || !(await isOnDisk(path))) return Toast.showTextWithKey('fileNotFound');
    await copyPicture(path);
    Toast.showTextWithKey('copySucceeded');
  } catch (error) {
    logger.error('a picture can’t be copied:', error);
    Toast.showTextWithKey('copyFailed');
  }
}

/** A file name with an ending, because the given names often consist of a time only. */
function fileNameOf({ name, url }: { name: string; url: string }) {
  const ending = /^data:image\/(\w+)/.exec(url)?.[1] ?? /\.(\w{1,5})$/.exec(url)?.[1] ?? 'png';
  return /\.\w+$/.test(name) ? name : `${name}.${ending}`;
}

/** Shows pictures by their addresses: a person's photo, or one from the favorites. */
export const ImagePreviewWindow: WindowView<'previewImage'> = ({ input }) => {
  const { list = [], defaultShowUrl, showDownIcon } = input;
  const [chosen, setChosen] = useState<{ input: typeof input; place: number }>();
  const first = list.findIndex(({ url }) => url === defaultShowUrl);
  const place = chosen?.input === input ? chosen.place : Math.max(first, 0);
  const picture = list[place];
  const ownText = useOwnText();
  useWindowTitle(ownText('portraitWindow'));
  if (!picture) return null;
  const { url, width, height } = picture;
  return (
    <PictureViewer
      picture={{ id: url, source: url, size: width && height ? { width, height } : undefined }}
      place={place}
      count={list.length}
      go={place => setChosen({ input, place })}
      save={showDownIcon ? () => void saveAs(fileNameOf(picture), url, ownText('pictureFiles')) : undefined}
      copy={showDownIcon ? () => void handleCopy(url) : undefined}
    />
  );
};
