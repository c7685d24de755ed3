import { getCssVariable } from '../../theme';
import { breakText, type Region } from './regions';

const LINE_HEIGHT = 24;

/** One monitor's picture with the marks on it, in the monitor's own pixels; lengths are the page's. */
export class Still {
  constructor(
    private readonly canvas: HTMLCanvasElement,
    private readonly picture: ImageBitmap,
  ) {
    canvas.width = picture.width;
    canvas.height = picture.height;
    this.clear();
  }

  clear() {
    this.#draw(pen => pen.drawImage(this.picture, 0, 0, innerWidth, innerHeight));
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

  /** The region as a PNG. */
  cut({ x, y, w, h }: Region) {
    const [left, top, width, height] = [x, y, w, h].map(length => Math.round(length * this.#scale));
    const cut = new OffscreenCanvas(width, height);
    cut.getContext('2d')?.drawImage(this.canvas, left, top, width, height, 0, 0, width, height);
    return cut.convertToBlob({ type: 'image/png' });
  }

  get #scale() {
    return this.picture.width / innerWidth;
  }
  #draw(run: (pen: CanvasRenderingContext2D) => void) {
    const pen = this.canvas.getContext('2d');
    if (!pen) return;
    pen.setTransform(this.#scale, 0, 0, this.#scale, 0, 0);
    pen.strokeStyle = getCssVariable('--capture-mark');
    pen.lineWidth = 1;
    run(pen);
  }
}
