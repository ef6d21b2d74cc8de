/*
 * Checks how the screens and commands of plugins get from their declarations to the interface:
 * collecting views, keeping them in a registry, loading their modules and offering commands at an
 * extension point. A fake core answers with the plugins that a test has put into a shared
 * variable, so a test installs or removes a plugin by assigning a new list and then refreshing or
 * pushing an event. Hooks are rendered for real, and empty act calls let their pending requests
 * finish before anything is expected.
 */
import { act, render, renderHook, screen } from '@testing-library/react';
import { Suspense } from 'react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { PluginSnapshotWithIcon } from '../../../common/types/plugins/plugin';
import { startFakeCore } from '../../api/fakeCore';
import { collectPluginViews, lazyPluginView } from './pluginViews';
import { usePluginExtensions } from './usePluginExtensions';
import { usePluginViewByNav, usePluginViewStore, usePluginViewsBySurface } from './usePluginViewStore';

/** A plugin as far as this is about it. */
function plugin(id: string, manifest: object, enabled = true) {
  // The cast lets a test pass manifests that no well-behaved plugin would have.
  return { id, enabled, manifest } as PluginSnapshotWithIcon;
}

function withViews(id: string, ...views: readonly object[]) {
  return plugin(id, { capabilities: { views } });
}

let plugins: readonly PluginSnapshotWithIcon[];
let core: ReturnType<typeof startFakeCore>;

// The handler reads the variable when it is asked, so a list assigned later in a test counts. The
// core itself is created once and then kept by the tests that follow.
beforeEach(() => {
  plugins = [];
  core ??= startFakeCore({ 'plugin-store:list-installed': () => plugins });
});

it('collects the views of plugins that are on, the last one of each id', () => {
  // Four cases at once: a view without a module, a plugin that is off, views that are not a list,
  // and an id declared twice. Only the view "x" of plugin "b" is left.
  const views = collectPluginViews([
    withViews('a', { id: 'x', viewModule: 'x.js' }, { id: 'incomplete' }),
    plugin('off', { capabilities: { views: [{ id: 'y', viewModule: 'y.js' }] } }, false),
    plugin('odd', { capabilities: { views: 'none' } }),
    withViews('b', { id: 'x', viewModule: 'x.js', title: '图谱', navId: 'graph' }),
  ]);
  // The tooltip repeats the title, and icon and surface are defaults, as the view declares none of
  // them.
  expect([...views.values()]).toMatchObject([
    {
      viewId: 'x',
      pluginId: 'b',
      title: '图谱',
      tooltip: '图谱',
      icon: null,
      surface: 'main:view',
      navId: 'graph',
    },
  ]);
});

describe('the registry', () => {
  const refresh = () => usePluginViewStore.getState().refresh();
  const views = () => usePluginViewStore.getState().views;

  it('keeps a view on screen until its module is another', async () => {
    plugins = [withViews('a', { id: 'x', viewModule: 'x.js', title: '旧' })];
    await refresh();
    const before = views();
    plugins = [withViews('a', { id: 'x', viewModule: 'x.js', title: '新' })];
    await refresh();
    // The very same map, and so still the old title: a changed title alone must not replace the
    // entry, or its component would be loaded again while on screen.
    expect(views()).toBe(before);
    // Another module for the same id is what makes the entry a new one, and the new title comes
    // with it.
    plugins = [withViews('a', { id: 'x', viewModule: 'y.js', title: '新' })];
    await refresh();
    expect(views().get('x')?.title).toBe('新');
    plugins = [];
    await refresh();
    expect(views().size).toBe(0);
  });

  it('follows the events that can change it, for every view that shows it', async () => {
    const view = renderHook(() => [usePluginViewsBySurface('main:view'), usePluginViewByNav('graph')]);
    // Lets the first request of the hooks finish; the list is still empty then.
    await act(async () => {});
    expect(view.result.current).toEqual([[], null]);

    plugins = [withViews('a', { id: 'x', viewModule: 'x.js', navId: 'graph' })];
    // Counts requests so far, to show that the "exit" event causes none although the list has
    // already changed.
    const asked = core.requests.length;
    await act(async () => core.push('plugin-store:event', { type: 'exit', pluginId: 'a', code: 0 }));
    expect(core.requests).toHaveLength(asked);
    // This event does lead to a new request, and both hooks show the view after it.
    await act(async () => core.push('plugin-store:event', { type: 'stopped', pluginId: 'a' }));
    expect(view.result.current).toMatchObject([[{ viewId: 'x' }], { viewId: 'x' }]);
  });
});

describe('the module of a view', () => {
  it('is loaded when the view is first drawn', async () => {
    // Stands in for the import, so the test needs no real module and can see when it is asked for.
    const load = vi.fn(async () => ({ default: () => <p>图谱</p> }));
    const View = lazyPluginView('a', 'dist/view.js', load);
    // Creating the component must not load anything yet.
    expect(load).not.toHaveBeenCalled();
    render(
      <Suspense>
        <View />
      </Suspense>,
    );
    await screen.findByText('图谱');
    // The page reaches the module under a path of its own, not under the app: address that is
    // built from the plugin id and the file.
    expect(load).toHaveBeenCalledWith('/app/plugin/a/dist/view.js');
  });
});

it('offers the commands of an extension point and runs them with the context', async () => {
  plugins = [plugin('a', { commands: [{ id: 'suggest', surfaces: ['tag-input'] }] })];
  const executed = vi.fn();
  // Replaces the shared core, as this test also needs a handler that runs commands.
  core = startFakeCore({
    'plugin-store:list-installed': () => plugins,
    'plugin-store:execute-command': (...args) => {
      executed(...args);
      return { success: true, data: ['标签'] };
    },
  });
  const hook = renderHook(() => usePluginExtensions('tag-input', { noteId: 1, noteContent: 'x' }));
  expect(hook.result.current.loading).toBe(true);
  // Until the list has arrived the hook reports that it is loading.
  await act(async () => {});
  const { loading, extensions, executeExtension } = hook.result.current;
  expect(loading).toBe(false);
  expect(extensions).toMatchObject([{ pluginId: 'a', commandId: 'suggest' }]);
  const [extension] = extensions;
  if (!extension) throw new Error('no extension');
  expect(await executeExtension(extension, { noteContent: 'y' })).toMatchObject({ success: true });
  // The context given with the call is laid over that of the hook: the content becomes "y", while
  // the note id 1 is kept.
  expect(executed).toHaveBeenCalledWith('a', 'suggest', { noteId: 1, noteContent: 'y' });

  plugins = [];
  await act(async () => core.push('plugin-store:event', { type: 'uninstalled', pluginId: 'a' }));
  expect(hook.result.current.extensions).toEqual([]);
  hook.unmount();
  // Unmounting must end each subscription, or listeners would pile up as components come and go.
  expect(core.listenerCount()).toBe(0);
});
