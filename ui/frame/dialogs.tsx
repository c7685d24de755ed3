import type { ComponentType } from 'react';
import { type DialogName, type OpenDialog, openDialogs } from '../services/dialogs';
import { useLiveValue } from '../services/live';
import { ErrorBoundary } from '../widgets/ErrorBoundary';
import { later } from '../widgets/later';
import { ConfirmDialog } from './ConfirmDialog';

type View<Name extends DialogName> = ComponentType<OpenDialog<Name>>;

/** The component that draws each dialog. */
const views: { readonly [Name in DialogName]: View<Name> } = {
  confirm: ConfirmDialog,

  visitCard: later(async () => (await import('../contacts')).UserVisitCardModal),
  choosePeople: later(async () => (await import('../contacts')).ChoosePeopleModal),
  choosePerson: later(async () => (await import('../contacts')).SelectSingleUserModal),
  createChat: later(async () => (await import('../contacts')).CreateChatModal),
  addMembers: later(async () => (await import('../contacts')).AddMembersModal),
  removeMembers: later(async () => (await import('../contacts')).GroupMemberRemoveModal),
  addAdministrators: later(async () => (await import('../contacts')).GroupAdministratorAddModal),
  transferGroup: later(async () => (await import('../contacts')).GroupOwnerTransferModal),

  forward: later(async () => (await import('../composer')).ForwardModal),
  replies: later(async () => (await import('../messages')).CommentDetailModal),
  readReceipts: later(async () => (await import('../messages')).ReadUnreadDetailsModal),
  burnAfterRead: later(async () => (await import('../messages/cards')).BurnAfterReadDetailModal),
  receiveFile: later(async () => (await import('../messages/cards')).FileReceiveConfirmModal),

  chooseDriveFile: later(async () => (await import('../drive')).DriveFilePickerModal),
  chooseDriveFolder: later(async () => (await import('../drive')).MoveCopyTreeModal),
  downloadFiles: later(async () => (await import('../drive')).DownloadDialog),
  volumePermissions: later(async () => (await import('../drive')).VolumePermissionModal),

  globalSearch: later(async () => (await import('../search')).GlobalSearchModal),
  searchHistory: later(async () => (await import('../search')).ChatHistorySearchModal),

  feedback: later(async () => (await import('../settings')).FeedbackModal),
  contactUs: later(async () => (await import('../settings')).ContactUsModal),
  update: later(async () => (await import('../settings')).ClientUpdateModal),
};

function Dialog(dialog: OpenDialog) {
  const View = views[dialog.name] as View<DialogName>;
  return <View {...dialog} />;
}

/** Draws the window's open dialogs. Its code is loaded when the first one opens. */
export function DialogLayer() {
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
