export { MoveCopyTreeModal as default } from '../../drive';
