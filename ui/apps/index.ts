export { ApplicationCenterContainer } from './ApplicationCenterContainer';
export { IntelligentAssistantPanel } from './IntelligentAssistantPanel';
export { LinkViewWindow } from './LinkViewWindow';
export { PortalTabsContainer } from './PortalTabsContainer';
export { WebAppSmallWindow } from './WebAppSmallWindow';
