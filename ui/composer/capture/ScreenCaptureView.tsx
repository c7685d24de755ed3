/*
 * Shows the picture of a monitor, lets `CaptureEditor` work on it and hands the result to the
 * desktop. The exchange has an order: the window says it is ready, gets the picture, says when
 * that is drawn, and ends with a cancel, a save or a completion. `isOver` locks the editor and
 * Escape from the moment a region is being sent or another monitor was chosen.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { desktop } from '../../../desktop/page';
import type { CaptureRequest } from '../../../shared/contract';
import { logger } from '../../services/logger';
import { pathFor } from '../../services/transfers';
import { formatDate } from '../../services/utils/dates';
import { pause } from '../../services/utils/waiting';
import { OnEscape } from '../../widgets/OnEscape';
import { CaptureEditor } from './CaptureEditor';
import type { Region } from './regions';
import { Still } from './Still';
import { useOwnText } from './texts';
import './ScreenCaptureView.css';

/**
 * The browser may hold back animation frames, for instance in a hidden window. After this time the
 * wait ends without them.
 */
const LONGEST_FRAME_MS = 500;

const tell = (request: CaptureRequest) => desktop.tell('captureScreen', request);
const cancel = () => tell({ type: 'cancel' });

/** Waits until everything drawn so far is painted. */
const nextFrame = () =>
  Promise.race([
    new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve))),
    pause(LONGEST_FRAME_MS),
  ]);

/**
 * A failure is only logged, so the screenshot is still completed with its file.
 */
async function copy(picture: Blob) {
  try {
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })]);
  } catch (error) {
    logger.error('a screenshot was not copied:', error);
  }
}

/** The window that covers one monitor during a screenshot. */
export function ScreenCaptureView() {
  const text = useOwnText();
  const canvas = useRef<HTMLCanvasElement>(null);
  const [still, setStill] = useState<Still>();
  /** Set when the region is being sent, or was chosen on another monitor. */
  const [isOver, setOver] = useState(false);

  const show = useEffectEvent(async (file: Blob) => {
    const picture = await createImageBitmap(file);
    // Read after the wait, because the canvas may have gone while the picture was being decoded.
    const { current: place } = canvas;
    // Together, so that the picture is never seen without its shade.
    if (place) flushSync(() => setStill(new Still(place, picture)));
    // The desktop hears of the drawing only when the picture can have been painted, not when React
    // is done.
    await nextFrame();
    tell({ type: 'drawn' });
  });
  useEffect(() => {
    const ends = [
      desktop.on('capturePicture', file => void show(file as Blob)),
      desktop.on('captureChosenElsewhere', () => setOver(true)),
    ];
    // Comes after the listeners are added, so that a picture sent in answer isn't missed.
    tell({ type: 'ready' });
    return () => {
      for (const end of ends) end();
    };
  }, []);

  async function finish(still: Still, region: Region, isSaved: boolean) {
    // Set before the first wait. Otherwise a second Enter could send the same region twice while
    // the picture is being cut.
    setOver(true);
    const picture = await still.cut(region);
    const name = `Tessaly_screenshot_${formatDate(new Date(), 'yyyyMMddHHmmss')}.png`;
    // A saved screenshot leaves the clipboard as it was.
    if (!isSaved) await copy(picture);
    // Both ways need the picture as a file with a path, since the desktop is told the path and not
    // the content.
    const path = await pathFor(new File([picture], name));
    const kinds = { label: 'Images', endings: ['png', 'jpg', 'gif'] };
    if (isSaved) tell({ type: 'save', path, question: { title: text('save'), name, kinds } });
    else tell({ type: 'complete', path });
  }

  return (
    <div className="capture">
      <OnEscape run={isOver ? undefined : cancel} />
      <canvas ref={canvas} />
      {still && (
        <CaptureEditor
          still={still}
          isOver={isOver}
          onChosen={() => tell({ type: 'select' })}
          onWrite={() => tell({ type: 'write' })}
          onFinish={(region, isSaved) => void finish(still, region, isSaved)}
          onCancel={cancel}
        />
      )}
    </div>
  );
}
