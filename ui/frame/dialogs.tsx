import type { ComponentType } from 'react';
import { type DialogName, type OpenDialog, openDialogs } from '../services/dialogs';
import { useLiveValue } from '../services/live';
import { ErrorBoundary } from '../widgets/ErrorBoundary';
import { later } from '../widgets/later';
import { useFocusReturn } from '../widgets/useFocusReturn';
import Confirm from './dialogs/confirm';

type View<Name extends DialogName> = ComponentType<OpenDialog<Name>>;

/** Who draws each dialog. */
const views: { readonly [Name in DialogName]: View<Name> } = {
  confirm: Confirm,

  visitCard: later(() => import('./dialogs/visitCard')),
  choosePeople: later(() => import('./dialogs/choosePeople')),
  choosePerson: later(() => import('./dialogs/choosePerson')),
  createChat: later(() => import('./dialogs/createChat')),
  addMembers: later(() => import('./dialogs/addMembers')),
  removeMembers: later(() => import('./dialogs/removeMembers')),
  addAdministrators: later(() => import('./dialogs/addAdministrators')),
  transferGroup: later(() => import('./dialogs/transferGroup')),

  forward: later(() => import('./dialogs/forward')),
  replies: later(() => import('./dialogs/replies')),
  readReceipts: later(() => import('./dialogs/readReceipts')),
  burnAfterRead: later(() => import('./dialogs/burnAfterRead')),
  receiveFile: later(() => import('./dialogs/receiveFile')),

  chooseDriveFile: later(() => import('./dialogs/chooseDriveFile')),
  chooseDriveFolder: later(() => import('./dialogs/chooseDriveFolder')),
  downloadFiles: later(() => import('./dialogs/downloadFiles')),
  volumePermissions: later(() => import('./dialogs/volumePermissions')),

  globalSearch: later(() => import('./dialogs/globalSearch')),
  searchHistory: later(() => import('./dialogs/searchHistory')),

  feedback: later(() => import('./dialogs/feedback')),
  contactUs: later(() => import('./dialogs/contactUs')),
  update: later(() => import('./dialogs/update')),
};

function Dialog(dialog: OpenDialog) {
  useFocusReturn();
  const View = views[dialog.name] as View<DialogName>;
  return <View {...dialog} />;
}

/** Draws the window's open dialogs. Loaded with the first of them. */
export default function DialogLayer() {
  return (
    <>
      {useLiveValue(openDialogs).map(dialog => (
        <ErrorBoundary key={dialog.id} onError={() => dialog.close()} fallback={null}>
          <Dialog {...dialog} />
        </ErrorBoundary>
      ))}
    </>
  );
}
