/*
 * Joins the slices' reducers into the store's one state and derives the types of that state and of
 * its actions. Each action passes through every slice, and a slice without a case for it answers
 * its own state object unchanged.
 */
import { combineReducers } from '@reduxjs/toolkit';
import { type AppActions, appCenterReducer } from './appCenter';
import { type ChatActions, chatReducer } from './chat';
import { type ContactsActions, contactsReducer } from './contacts';
import { type DriveActions, driveReducer } from './drive';
import { type LinkActions, linkReducer } from './link';
import { type ActionOf, makeSlice } from './slice';
import { type TabsActions, tabsReducer } from './tabs';

/**
 * Actions that belong to no tab's data; the `settings` slice below is their only reader here.
 */
interface PageActions {
  SHOW_SETTINGS: { display: boolean };
}

/**
 * `settings` is made with `makeSlice` rather than `makeDataSlice`, so "RESET" has no case there
 * and open settings stay open when the enterprise changes.
 */
export const rootReducer = combineReducers({
  tabs: tabsReducer,
  link: linkReducer,
  chat: chatReducer,
  contacts: contactsReducer,
  drive: driveReducer,
  appCenter: appCenterReducer,
  /** Whether the settings cover the pages of the tabs. */
  settings: makeSlice<{ isShown: boolean }, PageActions>(
    { isShown: false },
    { SHOW_SETTINGS: ({ display }) => ({ isShown: display }) },
  ),
});

export type RootState = ReturnType<typeof rootReducer>;
/**
 * The intersection merges the tables into one keyed by action type, which `ActionOf` turns into a
 * union. "RESET" carries no fields, so it is dispatched as the bare type.
 */
export type AppAction = ActionOf<
  TabsActions &
    LinkActions &
    ChatActions &
    ContactsActions &
    DriveActions &
    AppActions &
    PageActions & { RESET: object }
>;
