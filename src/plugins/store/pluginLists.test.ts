/*
 * Leads one plugin through installation, an error, a new command and removal, and checks the lists
 * and the drawer's entry. `toMatchObject` compares only the fields that are named, but arrays must
 * also agree in length.
 */
import { expect, it } from 'vitest';
import type { PermissionMap, PluginCommand, PluginSnapshot } from '../../../common/types/plugins/plugin';
import type { StoreEvent } from '../../../common/types/plugins/pluginStore';
import { applyStoreEvent, findSelectedEntry, type PluginLists } from './pluginLists';

const permissions = { 'notes:read': true } as PermissionMap;
/**
 * It has no icon, so the one expected later can come only from the `installed` event.
 */
const plugin: PluginSnapshot = {
  id: 'p',
  manifest: { id: 'p', name: '插件', version: '1', entry: 'a.js', permissions, runtime: {} },
  enabled: true,
  installedVersion: '1',
  installedAt: null,
  lastError: null,
  runtimeStatus: 'ready',
  commands: [],
  permissions,
};
const command: PluginCommand = {
  id: 'c',
  title: 'c',
  description: '',
  group: null,
  icon: null,
  hidden: false,
  surfaces: [],
  shortcutBinding: null,
};
/**
 * The market entry has neither name nor icon, so the drawer must take both from the installed one.
 */
const START: PluginLists = {
  market: [
    { id: 'p', installed: false, enabled: false, installedVersion: null, hasUpdate: false, commands: [] },
  ],
  installed: [],
  local: [],
};
/**
 * A second application that added the plugin or the command again would make an array too long.
 */
const twice = (lists: PluginLists, event: StoreEvent) =>
  applyStoreEvent(applyStoreEvent(lists, event), event);

it('follows a plugin from its installation to its removal, also when events come twice', () => {
  const events: StoreEvent[] = [
    { type: 'installed', pluginId: 'p', plugin: { ...plugin, icon: 'data:icon' }, manifest: plugin.manifest },
    { type: 'error', pluginId: 'p', error: '坏了', plugin: { ...plugin, lastError: '坏了' } },
    { type: 'command-registered', pluginId: 'p', command, plugin: { ...plugin, commands: [command] } },
  ];
  const lists = events.reduce(twice, START);
  // The last event's snapshot carries no error, yet the error stays: a command event changes only
  // the commands of an installed entry.
  expect(lists.installed).toMatchObject([{ icon: 'data:icon', lastError: '坏了', commands: [command] }]);
  expect(lists.market).toMatchObject([{ installed: true, enabled: true, commands: [command] }]);
  expect(findSelectedEntry(lists, 'p')).toMatchObject({ name: '插件', icon: 'data:icon', installed: true });

  const after = twice(lists, { type: 'uninstalled', pluginId: 'p' });
  expect(after).toMatchObject({ installed: [], market: [{ installed: false, installedVersion: null }] });
});
