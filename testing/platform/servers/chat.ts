import { on } from '../endpoints';

export const chat = () => [on('DELETE /rest/v1/oauth', { who: 'leaver' }, () => undefined)];
