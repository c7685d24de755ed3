export interface Size {
  width: number;
  height: number;
}

/** The size in which a picture fits into a box; a smaller one stays as it is. */
export function fitInto({ width, height }: Size, box: Size): Size {
  const scale = Math.min(1, box.width / width, box.height / height);
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
}

const SCREEN_EDGE = 100;
const CONTROLS_HEIGHT = 40;

/** The size of a window that shows a picture, and is no smaller than `least`. */
export function pictureWindow(picture: Size, least: Size) {
  const fitted = fitInto(picture, { width: screen.width - SCREEN_EDGE, height: screen.height - SCREEN_EDGE });
  return {
    windowWidth: Math.max(fitted.width, least.width),
    windowHeight: Math.max(fitted.height, least.height) + CONTROLS_HEIGHT,
  };
}
