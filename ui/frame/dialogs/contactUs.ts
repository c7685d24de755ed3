export { ContactUsModal as default } from '../../settings';
