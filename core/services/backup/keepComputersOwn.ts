import { SETTING_GROUPS, type SettingDAO } from '../../dao/SettingDAO';
import { DEFAULT_CHANGE_TIME } from '../../dao/schema';

/** A right, which is given on the computer itself. */
const MCP_SWITCH = 'mcpEnabled';
const CARDS = ['desktop_widgets', 'desktop_widgets_restore', 'desktop_widgets_appearance'];

/** Leaves what belongs to this computer as it is, where the backup says nothing of it: one that has been on a server doesn't. */
export function keepComputersOwn(restored: SettingDAO, own: SettingDAO): void {
  const keys = [MCP_SWITCH, ...CARDS, ...SETTING_GROUPS.window];
  const given = restored.getMultiple(keys);
  const isOpen = (key: string) =>
    key === MCP_SWITCH || (given[key]?.updated_at ?? DEFAULT_CHANGE_TIME) === DEFAULT_CHANGE_TIME;
  const ours = Object.entries(own.getMultiple(keys)).filter(([key]) => isOpen(key));
  restored.setMultiple(Object.fromEntries(ours));
  // From now on, or the first start would empty the trash before anybody can take something out.
  restored.delete('trash_retention_since');
}
