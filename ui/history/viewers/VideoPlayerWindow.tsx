import { drawable } from '../../../desktop/page';
import type { WindowView } from '../../services/windowManager';
import { useWindowTitle } from '../../widgets/useWindowTitle';
import { useOwnText } from '../ownTexts';
import './VideoPlayerWindow.css';

/** A video that lies on this machine. */
export const VideoPlayerWindow: WindowView<'videoPlayer'> = ({ input: { localPath } }) => {
  useWindowTitle(useOwnText()('videoWindow'));
  return (
    <div className="video-player">
      <header data-title-strip />
      {localPath && (
        // biome-ignore lint/a11y/useMediaCaption: what people send each other has none
        <video
          key={localPath}
          src={drawable(`file:///${localPath}`)}
          controls
          controlsList="nodownload noplaybackrate"
          disablePictureInPicture
        />
      )}
    </div>
  );
};
