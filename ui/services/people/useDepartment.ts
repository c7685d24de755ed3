import { useEffect, useState } from 'react';
import type { Department } from '../../../shared/records';
import { database } from '../database';
import { logger } from '../logger';

/** A department of the directory, once it is found. */
export function useDepartment(id?: string | null) {
  const [department, setDepartment] = useState<Department>();
  useEffect(() => {
    if (!id) return;
    database.query('findDeptById', { id, useControl: false }).then(
      found => setDepartment(found ?? undefined),
      error => logger.error('useDepartment', error),
    );
  }, [id]);
  return department;
}
