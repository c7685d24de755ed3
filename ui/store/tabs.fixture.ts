import { RootStore } from '.';

/** Shows another tab than that of the conversations, whether the enterprise has it or not. */
export const leaveConversations = () =>
  void RootStore.dispatch({
    type: 'CHANGE_MAIN_TAB',
    navList: RootStore.getState().tabs.navList,
    activeTabId: 'native://drive',
  });
