export { LoginWindow, preloadPages } from './LoginWindow';
