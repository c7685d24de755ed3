export { ApplicationCenterContainer } from './ApplicationCenterContainer';
export { IntelligentAssistantPanel, IntelligentAssistantWindow } from './IntelligentAssistantPanel';
export { LinkViewWindow } from './LinkViewWindow';
export { PortalTabsContainer } from './PortalTabsContainer';
export { WebAppSmallWindow } from './WebAppSmallWindow';
