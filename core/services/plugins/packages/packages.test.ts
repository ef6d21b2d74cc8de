/*
 * Checks manifests, versions, folder swaps and the plugin manager against real folders on disk.
 * The tests share `world`, whose `add` puts a plugin among the installed ones, while `writePlugin`
 * fills any other folder, such as the shipped examples or the store. They then call the manager
 * and read the files or its answers back. The text of a plugin's script serves as a marker for
 * which copy is in place.
 */
import { existsSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { writeFiles, writePlugin } from '../../../../tests/support/pluginFolder';
import { PATIENCE, usePlugins } from '../testPlugins';
import { compareVersions } from './compareVersions';
import { validateManifest } from './manifest';
import { replaceFolder } from './replaceFolder';

const world = usePlugins();
const scriptOf = (id: string) => readFileSync(path.join(world.folder, id, 'index.js'), 'utf8');

// Each row spoils a single field of a manifest that is otherwise complete, because the row is
// spread last. Among the ids are some that differ only by case or a trailing dot: Windows ignores
// both in folder names, so two such ids would share a folder.
it.each([
  ...['..', 'a/b', 'a\\b', 'Storage', 'storage.', 'PLUGINS-state.json', '__ingress', 'widget:1', 7].map(
    (id) => ({ id }),
  ),
  ...['../x.js', 'a/../../x.js', '/x.js', 'C:\\x.js'].map((entry) => ({ entry })),
])('refuses a manifest with %j', (fields) => {
  expect(() => validateManifest({ id: 'p', name: 'p', version: '1', entry: 'a.js', ...fields })).toThrow(
    '插件 manifest 无效',
  );
});

// Parts compare as numbers, so 1.10 is above 1.9 although it sorts lower as text. Missing parts
// count as zero, a suffix such as `-beta` is ignored, and no version at all is below 0.1.
it.each([
  ['1.10', '1.9', 1],
  ['1', '1.0.0', 0],
  ['1.2.0-beta', '1.2.0', 0],
  [null, '0.1', -1],
])('compares %s with %s', (a, b, order) => {
  expect(compareVersions(a, b)).toBe(order);
});

it('enables unknown folders, grants new permissions, and drops what has vanished', PATIENCE, async () => {
  // `known` has a folder and must stay switched off, while `gone` has none and must lose its
  // entry.
  const plugins = { known: { enabled: false, permissions: { 'tags:read': true } }, gone: { enabled: true } };
  // A lone brace is not valid JSON, so the folder `broken` must neither stop the start nor get an
  // entry of its own.
  writeFiles(world.folder, {
    'plugins-state.json': JSON.stringify({ version: 1, plugins }),
    'broken/manifest.json': '{',
  });
  world.add('known', '', { permissions: ['notes:read', 'nonsense'] });
  world.add('dropped-in');
  await world.manager.initialize();
  const stored = JSON.parse(readFileSync(path.join(world.folder, 'plugins-state.json'), 'utf8')).plugins;
  // The comparison covers the order of the keys too, so the entries have to come out as listed
  // here.
  expect(Object.keys(stored)).toEqual(['dropped-in', 'known']);
  expect(stored).toMatchObject({
    'dropped-in': { enabled: true },
    known: { enabled: false, permissions: { 'tags:read': true, 'notes:read': true, 'notes:write': false } },
  });
  // A 33rd key would mean that `nonsense` had been stored along with the known permissions.
  expect(Object.keys(stored.known.permissions)).toHaveLength(32);
});

it('copies examples in, and replaces only older ones', async () => {
  for (const id of ['new', 'older', 'same'])
    writePlugin(path.join(world.shipped, 'examples', id), '// shipped');
  // 0.9 is below the shipped version, so this copy gives way. The next one has the same version as
  // the shipped copy and must survive.
  world.add('older', '// own', { version: '0.9' });
  world.add('same', '// own');
  // Three shipped examples and three installed plugins make six, as a plugin that lies in both
  // places is listed twice.
  expect(await world.manager.scanLocalPlugins()).toHaveLength(6);
  expect(['new', 'older', 'same'].map(scriptOf)).toEqual(['// shipped', '// shipped', '// own']);
});

it('keeps the old plugin when a copy fails, and puts back one that a kill left aside', async () => {
  const target = world.add('p', '// old');
  // The empty entry fails validation after the copy but before the old folder is moved, so the
  // target is never touched.
  await expect(
    replaceFolder(writePlugin(path.join(world.root, 'p'), '// new', { entry: '' }), target),
  ).rejects.toThrow('entry');
  expect(scriptOf('p')).toBe('// old');

  // `old/p` has its successor in place and is thrown away. `old/q` has none and must come back,
  // and `new/q` is a copy that was never finished, so it must not win.
  for (const place of ['old/p', 'old/q', 'new/q'])
    writePlugin(path.join(world.folder, '__swap', place), `// ${place}`);
  await world.manager.listInstalledPlugins();
  expect(['p', 'q'].map(scriptOf)).toEqual(['// old', '// old/q']);
});

it('installs from the store, remembers the switch, and uninstalls', PATIENCE, async () => {
  const source = writePlugin(path.join(world.shipped, 'store', 'p'), '', { icon: 'icon.png' });
  // The registry offers 1.1, above the version in the plugin's own manifest, which makes
  // `hasUpdate` true once it is installed. The icon path leads out of the plugin's folder and must
  // come back as plain text instead of a loaded file.
  const entry = {
    id: 'p',
    version: '1.1',
    icon: '../../registry.json',
    source: { type: 'directory', path: 'plugins/store/p' },
  };
  writeFiles(world.shipped, {
    'registry.json': JSON.stringify([entry, { id: 'w', type: 'widget' }]),
    'store/p/icon.png': 'abc',
  });
  // The icon here comes from the manifest, not from the registry: `YWJj` is `abc` in base64.
  expect(await world.manager.installPlugin('p')).toMatchObject({
    enabled: true,
    icon: 'data:image/png;base64,YWJj',
  });
  // An array in `toMatchObject` must match in length too, so this also shows that the widget is
  // left out.
  expect(await world.manager.listAvailablePlugins()).toMatchObject([
    { installed: true, hasUpdate: true, icon: entry.icon },
  ]);
  await expect(world.manager.installPlugin('../store/p')).rejects.toThrow('不在插件仓库中');
  await world.manager.disablePlugin('p');

  // After reopening, the switch can only be known from what was written to disk.
  await world.reopen();
  expect(await world.manager.getPluginDetails('p')).toMatchObject({ enabled: false });
  await world.manager.uninstallPlugin('p');
  expect(existsSync(path.join(world.folder, 'p'))).toBe(false);
  expect(world.shortcuts.removePluginCommands).toHaveBeenCalledWith('p');
  rmSync(path.join(source, 'manifest.json'));
  await expect(world.manager.installPlugin('p')).rejects.toThrow('插件源缺少 manifest.json');
});

// The folder already lies among the installed ones and is in no registry, so a copy from elsewhere
// could not replace it if it were lost.
it('says that a plugin in the own folder needs a new start, and leaves the folder alone', async () => {
  world.add('mine', '// the only copy');
  await expect(world.manager.installPlugin('mine')).rejects.toThrow('重新启动程序后即可使用');
  expect(scriptOf('mine')).toBe('// the only copy');
});

it('hands the pages no text of a manifest that they could not draw', async () => {
  const table = { zh: '甲', en: 'A' };
  world.add('p', '', {
    description: table,
    author: { name: table },
    categories: [table, '效率'],
    permissions: [{}, 'notes:read'],
    commands: [null, { id: 'c', title: table }],
    capabilities: { views: [{ id: 'v', title: table, viewModule: 'v.js' }] },
  });
  const lists = [await world.manager.listInstalledPlugins(), await world.manager.scanLocalPlugins()];
  for (const list of lists) {
    // Searching the whole list as JSON finds the table's text at whatever depth it slipped
    // through.
    expect(JSON.stringify(list)).not.toContain('甲');
    expect(list[0]?.manifest).toMatchObject({ categories: ['效率'], commands: [{ id: 'c' }] });
  }
  expect(lists[1]).toMatchObject([{ permissions: ['notes:read'] }]);
});
