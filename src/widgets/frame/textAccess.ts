import type { WidgetManifest, WidgetPermission } from '../../../common/types/widgets/widget';

const READING: ReadonlySet<WidgetPermission> = new Set(['notes:read', 'todos:read']);
const WRITING: ReadonlySet<WidgetPermission> = new Set(['notes:write', 'todos:write']);

/** Whether a widget may read what the user has written. */
export function readsTexts({ permissions }: WidgetManifest): boolean {
  return permissions.some((permission) => READING.has(permission));
}

/** Whether it may write where the user does. */
export function writesTexts({ permissions }: WidgetManifest): boolean {
  return permissions.some((permission) => WRITING.has(permission));
}
