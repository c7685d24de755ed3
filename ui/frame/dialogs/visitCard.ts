export { UserVisitCardModal as default } from '../../contacts';
