import type { Department, OrganizationRow } from '../../../shared/records';
import { database } from '../database';
import { forEnterprise } from '../here';

type Tree = ReadonlyMap<string, OrganizationRow>;

/**
 * Two trees of departments: `true` has those that the user may see, `false` has all. Each is read when it is first
 * needed after a synchronisation.
 */
const trees = new Map<boolean, Promise<Tree>>();
export const forgetDepartments = () => trees.clear();
forEnterprise(forgetDepartments);

async function readTree(useControl: boolean): Promise<Tree> {
  const rows = await database.query('findAllDepts', { useControl });
  return new Map(rows.map(row => [row.id, row]));
}

function treeOf(useControl: boolean) {
  const tree = trees.get(useControl) ?? readTree(useControl);
  trees.set(useControl, tree);
  tree.catch(() => trees.delete(useControl)); // the next caller tries again
  return tree;
}

/** A department and those above it; data that goes in a circle ends where it began. */
function* upwards(tree: Tree, id: string | null | undefined) {
  const seen = new Set<OrganizationRow>();
  for (let dept = tree.get(id ?? ''); dept && !seen.has(dept); dept = tree.get(dept.parent_id ?? '')) {
    seen.add(dept);
    yield dept;
  }
}

const toDepartment = ({ id, name, name_global, visible, org_type, parent_id, sort_order }: OrganizationRow) =>
  ({ id, name, name_global, visible, org_type, parent: parent_id, sortOrder: sort_order }) satisfies Department;

/** The way from the company down to a department, itself included; with control, as far as the user may see it. */
export async function findFullPathDepts(id: string | null | undefined, useControl = true): Promise<Department[]> {
  const path: Department[] = [];
  for (const dept of upwards(await treeOf(useControl), id)) {
    path.unshift(toDepartment(dept));
    if (dept.org_type === 0 || dept.org_type === 9) break; // the company level
  }
  return path;
}

/** The way from the very top; what the user may not see is left out of it. */
export async function findKnownFullPathDepts(id: string | null | undefined): Promise<Department[]> {
  const [all, visible] = await Promise.all([treeOf(false), treeOf(true)]);
  return [...upwards(all, id)]
    .filter(dept => visible.has(dept.id))
    .reverse()
    .map(toDepartment);
}
