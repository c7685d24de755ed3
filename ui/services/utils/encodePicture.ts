interface Part {
  x?: number;
  y?: number;
  width: number;
  height: number;
}

/** A part of what can be drawn, as a file. A canvas's own blobs come a second later: they wait for the browser to be idle. */
export async function encodePicture(
  source: CanvasImageSource,
  { x = 0, y = 0, width, height }: Part,
  type = 'image/png',
  quality?: number,
) {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width, height });
  canvas.getContext('2d')?.drawImage(source, -x, -y);
  return (await fetch(canvas.toDataURL(type, quality))).blob();
}
