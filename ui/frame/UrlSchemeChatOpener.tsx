import { useEffect, useRef, useState } from 'react';
import { desktop } from '../../desktop/page';
import { type DialogName, type OpenDialog, openDialog, openDialogs } from '../services/dialogs';
import { logger } from '../services/logger';
import { useAppDispatch, useAppState } from '../store';
import { storedText } from '../texts';
import { answerLink, readLink } from './linkedChat';

/** The dialogs that would cover the conversation. */
const covers: readonly DialogName[] = [
  'visitCard',
  'globalSearch',
  'choosePeople',
  'choosePerson',
  'createChat',
  'addMembers',
  'volumePermissions',
];
const closeCovers = (names: readonly DialogName[]) => {
  for (const dialog of openDialogs.get()) if (names.includes(dialog.name)) dialog.close();
};

/** Opens the conversation that a link from another program names, when the user agrees. */
export function UrlSchemeChatOpener() {
  const dispatch = useAppDispatch();
  const [url, setUrl] = useState<{ link: string }>();
  const asked = useRef<OpenDialog>(undefined);
  // A link may have started the program: whom it names can only be looked up once the directory is loaded.
  const isReady = useAppState(({ contacts }) => contacts.initState === 'success' || contacts.initState === 'error');

  useEffect(() => desktop.on('openLink', ({ url }) => setUrl({ link: url })), []);
  useEffect(() => {
    if (!url || !isReady) return undefined;
    let isOvertaken = false;
    const follow = async () => {
      const request = readLink(url.link);
      closeCovers(['visitCard']);
      const reply = await dispatch(answerLink(request));
      if (isOvertaken) return;
      setUrl(undefined); // or it would be followed again in the next enterprise
      if (!reply) return;
      asked.current?.close(); // the newest link counts
      const answer = openDialog('confirm', { title: storedText('tip'), ...reply.question });
      asked.current = openDialogs.get().at(-1);
      if (!(await answer) || !reply.open) return;
      closeCovers(covers);
      await dispatch(reply.open);
    };
    follow().catch(error => logger.warn('a link from outside opened nothing', error.message));
    return () => void (isOvertaken = true);
  }, [url, isReady, dispatch]);
  return null;
}
