import { EVERYBODY } from '../../../shared/records';
import type { MemberDisplayItem } from '../../store';

/** The people whom one can mention, without the entry that stands for all members. */
export const membersOf = (mentionable: readonly MemberDisplayItem[] = []) =>
  mentionable.filter(({ id }) => id !== EVERYBODY);
