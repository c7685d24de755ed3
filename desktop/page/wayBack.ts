/** Where our page names the site that fills its window: at the middle of the upper edge. A click there leads back. */
export const wayBack = { width: 360, height: 36 };
