export { LoginWindowWraper, preloadPages } from './LoginWindowWraper';
