import { record, someWords } from '../../../shared/records';
import { path, post } from '../http/requests';
import { getRoute } from '../session/route';
import { calls } from './api';

/** The files of conversations; the back end moves them. */
export const files = {
  ...calls({
    /** Answers where the file lies in the other conversation. */
    shareToChannel: (channel: string, target: string, kind: 'image' | 'regular-file' | 'video', file: string) =>
      post('chat', path`/rest/v1/channel/${channel}/${kind}/share?path=${file}&to=${target}`, {
        isRepeatable: true,
        says: record({ path: someWords }),
      }),
  }),
  /** What a video player opens. */
  requestVideoUrl: (channel: string, file: string) =>
    `${getRoute().chat?.base_url}${path`/api/v1/channel/${channel}/file/request?path=${file}&inlineContent=true`}`,
};
