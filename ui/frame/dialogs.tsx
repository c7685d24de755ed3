import { type ComponentType, lazy, Suspense } from 'react';
import { type DialogName, type OpenDialog, openDialogs } from '../services/dialogs';
import { useLiveValue } from '../services/live';
import { ErrorBoundary } from '../widgets/ErrorBoundary';
import { useFocusReturn } from '../widgets/useFocusReturn';
import Confirm from './dialogs/confirm';

type View<Name extends DialogName> = ComponentType<OpenDialog<Name>>;

/** Who draws each dialog. */
const views: { readonly [Name in DialogName]: View<Name> } = {
  confirm: Confirm,

  visitCard: lazy(() => import('./dialogs/visitCard')),
  choosePeople: lazy(() => import('./dialogs/choosePeople')),
  choosePerson: lazy(() => import('./dialogs/choosePerson')),
  createChat: lazy(() => import('./dialogs/createChat')),
  addMembers: lazy(() => import('./dialogs/addMembers')),
  removeMembers: lazy(() => import('./dialogs/removeMembers')),
  addAdministrators: lazy(() => import('./dialogs/addAdministrators')),
  transferGroup: lazy(() => import('./dialogs/transferGroup')),

  forward: lazy(() => import('./dialogs/forward')),
  replies: lazy(() => import('./dialogs/replies')),
  readReceipts: lazy(() => import('./dialogs/readReceipts')),
  burnAfterRead: lazy(() => import('./dialogs/burnAfterRead')),
  receiveFile: lazy(() => import('./dialogs/receiveFile')),

  chooseDriveFile: lazy(() => import('./dialogs/chooseDriveFile')),
  chooseDriveFolder: lazy(() => import('./dialogs/chooseDriveFolder')),
  downloadFiles: lazy(() => import('./dialogs/downloadFiles')),
  volumePermissions: lazy(() => import('./dialogs/volumePermissions')),

  globalSearch: lazy(() => import('./dialogs/globalSearch')),
  searchHistory: lazy(() => import('./dialogs/searchHistory')),

  feedback: lazy(() => import('./dialogs/feedback')),
  contactUs: lazy(() => import('./dialogs/contactUs')),
  update: lazy(() => import('./dialogs/update')),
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
          <Suspense>
            <Dialog {...dialog} />
          </Suspense>
        </ErrorBoundary>
      ))}
    </>
  );
}
