import { encodePicture } from '../../services/utils/encodePicture';
import { getCssVariable } from '../../theme';
import { breakText, type Region } from './regions';

const LINE_HEIGHT = 24;

/**
 * The picture of one monitor, with the marks drawn on it. It has the monitor's own pixels, while all lengths given are
 * in the page's.
 */
export class Still {
  constructor(
    private readonly canvas: HTMLCanvasElement,
    private readonly picture: ImageBitmap,
  ) {
    canvas.width = picture.width;
    canvas.height = picture.height;
    canvas.style.width = `${picture.width / devicePixelRatio}px`;
    this.clear();
  }

  clear() {
    this.#draw(pen => {
      pen.resetTransform(); // a scale depends on the window, which may not have its final size yet
      pen.drawImage(this.picture, 0, 0);
    });
  }
  drawFrame({ x, y, w, h }: Region) {
    this.#draw(pen => {
      pen.lineWidth = 2;
      pen.strokeRect(x, y, w, h);
    });
  }
  drawText(text: string, { x, y, w }: Region) {
    this.#draw(pen => {
      pen.font = '24px PingFang SC, sans-serif';
      const lines = breakText(text, w, line => pen.measureText(line).width);
      for (const [index, line] of lines.entries()) pen.strokeText(line, x, y + LINE_HEIGHT * (index + 1));
    });
  }

  /** Cuts out the region as a PNG. */
  cut({ x, y, w, h }: Region) {
    const pixels = (length: number) => Math.round(length * devicePixelRatio);
    return encodePicture(this.canvas, { x: pixels(x), y: pixels(y), width: pixels(w), height: pixels(h) });
  }

  #draw(run: (pen: CanvasRenderingContext2D) => void) {
    const pen = this.canvas.getContext('2d');
    if (!pen) return;
    pen.setTransform(devicePixelRatio, 0, 0, devicePixelRatio, 0, 0);
    pen.strokeStyle = getCssVariable('--capture-mark');
    pen.lineWidth = 1;
    run(pen);
  }
}
