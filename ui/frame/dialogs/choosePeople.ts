export { ChoosePeopleModal as default } from '../../contacts';
