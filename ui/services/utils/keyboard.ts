import { desktop } from '../../../desktop/page';

export const isMac = desktop.facts.platform === 'darwin';

/** Whether the key that goes with commands is held: ⌘, elsewhere Ctrl. */
export const isCommand = ({ metaKey, ctrlKey }: { metaKey: boolean; ctrlKey: boolean }) => (isMac ? metaKey : ctrlKey);
