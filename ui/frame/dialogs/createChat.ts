export { CreateChatModal as default } from '../../contacts';
