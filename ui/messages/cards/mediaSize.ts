import { fitInto, type Size } from '../../services/utils/pictureSizes';

const LARGEST = { width: 300, height: 300 };

/** For a picture or a video that doesn't say its size. */
export const UNKNOWN_SIZE = { width: 130, height: 175 };

/** How large a message shows its picture or video. */
export const sizeInCard = (size: Size) => fitInto(size, LARGEST);
