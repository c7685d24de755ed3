import { fitInto, type Size } from '../../services/utils/pictureSizes';

const LARGEST = { width: 300, height: 300 };

/** For pictures and videos whose size isn't known. */
export const UNKNOWN_SIZE = { width: 130, height: 175 };

/** The size in which a message shows its picture or video. */
export const sizeInCard = (size: Size) => fitInto(size, LARGEST);
