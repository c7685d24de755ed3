import { useEffect, useState } from 'react';
import type { Message } from '../../../shared/records';
import { fileOf, usePictureSource } from '../../messages/cards';
import { database } from '../../services/database';
import { useLive } from '../../services/live';
import { recalled } from '../../services/messages';
import { saveAs } from '../../services/saveAs';
import { findMedia } from '../../services/transfers';
import { useLoaded } from '../../services/useLoaded';
import type { WindowView } from '../../services/windowManager';
import { useWindowTitle } from '../../widgets/useWindowTitle';
import { useOwnText } from '../texts';
import { PictureViewer } from './PictureViewer';

type Picture = Message<'media/image'>;

/** The space around a picture that is fitted into the window. */
const MARGIN = 20;

/** Loads the conversation's pictures from the newest back to the clicked one, and some older ones. */
async function loadChannelPictures({ id, channel }: Message) {
  const pictures: Message[] = [];
  for (;;) {
    const older = await database.query('findChannelMsgs', {
      cid: channel,
      limit: 500,
      type: 'media/image',
      cursor: pictures[0]?.id,
    });
    pictures.unshift(...older);
    const isThere = pictures.some(picture => picture.id === id);
    if (isThere || !older.length) return isThere ? pictures.filter(({ isRecalled }) => !isRecalled) : [];
  }
}

/** The clicked picture at first, and also those around it once they are loaded. */
function useImages(message?: Message & { imgMsgList?: Message[] }) {
  const loaded = useLoaded(
    () => (message && !message.imgMsgList ? loadChannelPictures(message) : undefined),
    [message],
  );
  if (!message) return [];
  const around = loaded?.some(({ id }) => id === message.id) ? loaded : [message];
  return (message.imgMsgList ?? around) as Picture[];
}

/** Shows a picture of a conversation. The arrows lead to the others. */
export const ChatImageWindow: WindowView<'image'> = ({ input }) => {
  const { message } = input;
  const images = useImages(message);
  const [chosen, setChosen] = useState<{ input: typeof input; id: string }>();
  const id = chosen?.input === input ? chosen.id : message?.id;
  const place = Math.max(
    images.findIndex(image => image.id === id),
    0,
  );
  const image = images[place];
  const { name = '', media = '' } = image ? fileOf(image) : {};
  const { source, findAgain } = usePictureSource(image?.channel ?? '', media, image?.localPath);
  const isRecalled = useLive(recalled, image?.id);
  const { preview, raw } = image?.content ?? {};
  const size = preview?.width ? preview : raw?.width ? raw : undefined;

  const ownText = useOwnText();
  useWindowTitle(ownText('pictureWindow'));
  // Loads the neighbouring pictures in advance.
  useEffect(() => {
    for (const near of [images[place - 1], images[place + 1]])
      if (near && !near.localPath) void findMedia(near.channel, fileOf(near).media);
  }, [images, place]);

  return (
    <PictureViewer
      picture={image && { id: image.id, source, size, findAgain, isRecalled }}
      place={place}
      count={images.length}
      margin={MARGIN}
      go={place => setChosen({ input, id: (images[place] as Picture).id })}
      save={isRecalled ? undefined : () => source && void saveAs(name, source, ownText('pictureFiles'))}
    />
  );
};
