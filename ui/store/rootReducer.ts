import { combineReducers } from '@reduxjs/toolkit';
import { type AppActions, appCenterModelReducer } from './apps';
import { type ChannelActions, channelReducer } from './channel';
import { type ChatActions, chatReducer } from './chat';
import { type ContactsActions, contactsReducer } from './contacts';
import { type DriveActions, driveReducer } from './drive';
import { type ActionOf, makeSlice } from './slice';

interface PageActions {
  SHOW_SETTINGS: { display: boolean };
}

export const rootReducer = combineReducers({
  channel: channelReducer,
  chat: chatReducer,
  contacts: contactsReducer,
  drive: driveReducer,
  appCenterModel: appCenterModelReducer,
  /** Whether the settings cover the pages of the tabs. */
  appPageManager: makeSlice<{ settingPageDisplay: boolean }, PageActions>(
    { settingPageDisplay: false },
    { SHOW_SETTINGS: ({ display }) => ({ settingPageDisplay: display }) },
  ),
});

export type RootState = ReturnType<typeof rootReducer>;
export type AppAction = ActionOf<
  ChannelActions & ChatActions & ContactsActions & DriveActions & AppActions & PageActions & { RESET: object }
>;
