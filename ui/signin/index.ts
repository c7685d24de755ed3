export { LoginWindowWraper as default } from './LoginWindowWraper';
