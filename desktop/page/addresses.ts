import { encoded } from '../../shared/encoded';

/** Where our own origin serves what only our own windows may have; a call is answered while the page stands still. */
export const served = { file: '/.file/', media: '/.media/', foreign: '/.foreign/', call: '/.call/' };
/** Where it answers hosted pages what they ask their user. Those that may ask nobody else ask there at their own address. */
export const servedToViews = '/.ask/';
/** An address without content: a hosted page that is led there is asked whether it may go, and stays. */
export const nowhere = '/.nowhere/';

/**
 * What an element of a page can show for a stored address: local files, kept as "file:///" and their path, come through
 * our own origin. Every other address stays as it is.
 */
export function drawable(address: string) {
  if (!address.startsWith('file://')) return address;
  // The path stands there as it is on disk, its own slash at the front included.
  const path = address.slice('file://'.length).replace(/^\/+(?=[A-Za-z]:)|^\/+(?=\/)/, '');
  return served.file + encoded(path);
}

/** A server's picture or video, asked for with the user's rights, whose pixels a canvas may read. */
export const readable = (address: string) =>
  /^https?:/.test(address) ? served.media + encoded(address) : drawable(address);

/** A picture of the web that somebody else has chosen: whoever has it doesn't hear who looks at it. */
export const foreign = (address: string) => served.foreign + encoded(address);
