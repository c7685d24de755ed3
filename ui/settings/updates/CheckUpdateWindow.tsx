import type { WindowView } from '../../services/windowManager';
import { useWindowTitle } from '../../widgets/useWindowTitle';
import { useOwnText } from '../texts';
import { UpdateContent } from './UpdateContent';

export const CheckUpdateWindow: WindowView<'checkUpdate'> = () => {
  useWindowTitle(useOwnText()('updateWindow'));
  return <UpdateContent />;
};
