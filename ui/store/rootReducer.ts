import { combineReducers } from '@reduxjs/toolkit';
import { type AppActions, appCenterModelReducer } from './appCenter';
import { type ChatActions, chatReducer } from './chat';
import { type ContactsActions, contactsReducer } from './contacts';
import { type DriveActions, driveReducer } from './drive';
import { type LinkActions, linkReducer } from './link';
import { type ActionOf, makeSlice } from './slice';
import { type TabsActions, tabsReducer } from './tabs';

interface PageActions {
  SHOW_SETTINGS: { display: boolean };
}

export const rootReducer = combineReducers({
  tabs: tabsReducer,
  link: linkReducer,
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
  TabsActions &
    LinkActions &
    ChatActions &
    ContactsActions &
    DriveActions &
    AppActions &
    PageActions & { RESET: object }
>;
