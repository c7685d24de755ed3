import type { Message } from '../../../shared/records';
import { fitInto, type Size } from '../../services/utils/pictureSizes';

const LARGEST = { width: 300, height: 300 };

/** For pictures and videos whose size isn't known. */
export const UNKNOWN_SIZE = { width: 130, height: 175 };

/** The size of a picture as far as it is known. */
export const sizeOf = ({ raw, preview }: Message<'media/image'>['content']): Size =>
  raw?.width ? raw : preview?.width ? preview : UNKNOWN_SIZE;

/** The size in which a message shows its picture or video. */
export const sizeInCard = (size: Size) => fitInto(size, LARGEST);
