export { ForwardModal as default } from '../../composer';
