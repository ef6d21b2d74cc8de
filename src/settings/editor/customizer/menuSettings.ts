/*
 * Writes the menu settings, both to the store that the editor reads and to the stored settings.
 * Layout moves, context menu clicks and the reset all prepare their values and end in
 * `saveMenuSettings`. Lists equal to the built-in ones are turned into null by `unlessDefault`
 * where the caller asks for it.
 */
import type { TypedSetting } from '../../../../common/types/system/setting';
import { requireData } from '../../../api/requireData';
import { AI_TOOLBAR_ITEMS } from '../../../editor/toolbar/editorCommands';
import {
  ALL_CONTEXT_MENU_ITEMS,
  DEFAULT_CONTEXT_MENU_ITEMS,
} from '../../../richtext/menus/context/contextMenuConfig';
import type { SettingsCopy } from '../../../store/main/settingsCopy';
import { useStore } from '../../../store/useStore';
import { reportFailure } from '../../../ui/notify/notify';
import type { CommandLayout } from './commandLayout';

type MenuSettings = Pick<
  SettingsCopy,
  'aiPanelMode' | 'toolbarOrder' | 'floatingPanelItems' | 'contextMenuItems'
>;

export function saveLayout({ toolbar, floating }: CommandLayout): void {
  saveMenuSettings({ toolbarOrder: toolbar, floatingPanelItems: unlessDefault(floating, AI_TOOLBAR_ITEMS) });
}

export function toggleContextMenuItem(id: string): void {
  // Read at the moment of the click, so quick clicks in a row build on each other.
  const present: readonly string[] = useStore.getState().contextMenuItems ?? DEFAULT_CONTEXT_MENU_ITEMS;
  // Adding filters the full list instead of appending, which gives the item its fixed place:
  // `undo` added to `['selectAll']` comes first.
  const items = present.includes(id)
    ? present.filter((other) => other !== id)
    : ALL_CONTEXT_MENU_ITEMS.filter((other) => other === id || present.includes(other));
  saveMenuSettings({ contextMenuItems: unlessDefault(items, DEFAULT_CONTEXT_MENU_ITEMS) });
}

/** When the floating panel appears stays as it is. */
export function resetMenus(): void {
  // Null rather than a copy of the defaults, so that the lists keep following them.
  saveMenuSettings({ toolbarOrder: null, floatingPanelItems: null, contextMenuItems: null });
}

/** The editors follow at once, whatever becomes of the write. */
export function saveMenuSettings(changes: Partial<MenuSettings>): void {
  useStore.setState(changes);
  // Each value is stored with its type: null as json, a list as array, and the panel mode as
  // string.
  const typed = Object.entries(changes).map(([key, value]): [string, TypedSetting] => [
    key,
    { value, type: value === null ? 'json' : Array.isArray(value) ? 'array' : 'string' },
  ]);
  // A failure is only reported; the store keeps the new values.
  appBridge.settings
    .setMultiple(Object.fromEntries(typed))
    .then((answer) => requireData(answer, ''))
    .catch((error) => reportFailure(error, '保存设置'));
}

/** Null keeps following the built-in list when a later version changes that. */
function unlessDefault(ids: readonly string[], defaults: readonly string[]): readonly string[] | null {
  // The order counts as well. The length has to be compared too: `every` holds for an empty list,
  // and an emptied menu would otherwise come back as the full default.
  return ids.length === defaults.length && ids.every((id, index) => id === defaults[index]) ? null : ids;
}
