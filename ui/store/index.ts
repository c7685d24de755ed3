import { configureStore, type Middleware, type ThunkAction, type ThunkDispatch } from '@reduxjs/toolkit';
import { useDispatch, useSelector } from 'react-redux';
import { desktop } from '../../desktop/page';
import { forEnterprise } from '../services/here';
import { type AppAction, type RootState, rootReducer } from './rootReducer';

export type { AppCategory, LightApp } from './appCenter';
export type { ActiveChannel, GroupNoticeDetail, MemberDisplayItem } from './chat/conversation';
export type { RootState } from './rootReducer';
export type { NavTab } from './tabs';

/** In development alone: the states hold people's messages. */
const logActions: Middleware = store => next => action => {
  const before = store.getState();
  const result = next(action);
  console.debug(action, before, store.getState());
  return result;
};

/** The state of the main window, or of a favorite's. */
export const RootStore = configureStore({
  reducer: rootReducer,
  // The store library's own checks would walk through every message at every action.
  middleware: standard =>
    standard({ serializableCheck: false, immutableCheck: false }).concat(
      desktop.facts.isDevelopment ? [logActions] : [],
    ),
});

forEnterprise(() => RootStore.dispatch({ type: 'RESET' }));

/** An action that does work and dispatches plain ones. */
export type Work<Result = Promise<void>> = ThunkAction<Result, RootState, undefined, AppAction>;

export const useAppState = useSelector.withTypes<RootState>();
export const useAppDispatch = useDispatch.withTypes<ThunkDispatch<RootState, undefined, AppAction>>();

/** Brings the tab's page back from under the settings. */
export const closeSettings = (): Work<void> => (dispatch, getState) => {
  if (getState().settings.isShown) dispatch({ type: 'SHOW_SETTINGS', display: false });
};
