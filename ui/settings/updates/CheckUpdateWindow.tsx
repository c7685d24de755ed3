import type { WindowView } from '../../services/windowManager';
import { UpdateContent } from './UpdateContent';

export const CheckUpdateWindow: WindowView<'checkupdate'> = () => <UpdateContent />;
