import { EVERYBODY } from '../../../shared/records';
import type { MemberDisplayItem } from '../../store';

/** Those whom a mention can mean, without the entry for all of them. */
export const membersOf = (mentionable: readonly MemberDisplayItem[] = []) =>
  mentionable.filter(({ id }) => id !== EVERYBODY);
