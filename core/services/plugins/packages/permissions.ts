import { fieldsOf } from '../../../../common/isRecord';
import { type PermissionMap, pluginPermissions } from '../../../../common/types/plugins/plugin';

/** From a list of ids, or from a table of them. What is not asked for is denied, and unknown ids are dropped. */
export function normalizePermissions(permissions: unknown): PermissionMap {
  const isAsked = (id: string) =>
    Array.isArray(permissions) ? permissions.includes(id) : Boolean(fieldsOf(permissions)[id]);
  const map = Object.fromEntries(pluginPermissions.map((id) => [id, isAsked(id)]));
  if (!isComplete(map)) throw new Error('The table of permissions has a gap');
  return map;
}

export function formatPermissions(permissions: unknown): string[] {
  if (Array.isArray(permissions)) return permissions.filter((id) => typeof id === 'string');
  return Object.entries(fieldsOf(permissions)).flatMap(([id, isAsked]) => (isAsked === true ? [id] : []));
}

function isComplete(map: Readonly<Record<string, boolean>>): map is PermissionMap {
  return pluginPermissions.every((id) => id in map);
}
