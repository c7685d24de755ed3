export { GlobalSearchModal as default } from '../../search';
