import { database } from '../database';
import { useLoaded } from '../useLoaded';

/** A department of the directory, once it is found. */
export const useDepartment = (id?: string | null) =>
  useLoaded(() => (id ? database.query('findDeptById', { id, useControl: false }) : undefined), [id]) ?? undefined;
