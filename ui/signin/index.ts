export { LoginWindow, preloadPages } from './LoginWindowWraper';
