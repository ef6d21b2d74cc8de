/*
 * Checks the plugin requests on a page without a bridge, with a bridge that fails, and with one
 * that lists plugins. Each stub holds just the part of `pluginStore` that its test calls.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { getExtensionPointCommands, installPlugin, listInstalledPlugins, onPluginEvent } from './plugins';

afterEach(() => vi.unstubAllGlobals());

it('offers nothing and fails nowhere on a page without plugins', async () => {
  expect(await listInstalledPlugins()).toEqual([]);
  expect(await installPlugin('a')).toEqual({ success: false, error: '插件桥不可用' });
  // `toThrow` calls the function that was answered, so this also shows that ending a subscription
  // that never began does no harm.
  expect(onPluginEvent(() => {})).not.toThrow();
});

it('passes a failed request on', async () => {
  vi.stubGlobal('appBridge', { pluginStore: { install: () => Promise.reject(new Error('断开')) } });
  await expect(installPlugin('a')).rejects.toThrow('断开');
});

describe('the commands of an extension point', () => {
  const command = { id: 'suggest', title: '建议标签', surfaces: ['tag-input'] };
  const list = (plugins: unknown) =>
    vi.stubGlobal('appBridge', { pluginStore: { listInstalled: async () => plugins } });

  it('are those that plugins which are on declare for it', async () => {
    // `off` is not enabled, `silent` declares no commands, and `other` names another place, which
    // leaves `suggest` alone.
    list([
      { id: 'off', enabled: false, manifest: { commands: [command] } },
      { id: 'silent', enabled: true, manifest: {} },
      { id: 'on', enabled: true, manifest: { commands: [{ id: 'other', surfaces: ['tag'] }, command] } },
    ]);
    expect(await getExtensionPointCommands('tag-input')).toEqual([
      { pluginId: 'on', commandId: 'suggest', title: '建议标签' },
    ]);
  });

  it('are none when the plugins cannot be read', async () => {
    // Reading `null` as a list throws, and that error too must end as an empty list.
    list(null);
    expect(await getExtensionPointCommands('tag-input')).toEqual([]);
  });
});
