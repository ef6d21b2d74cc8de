/*
 * Checks that the hook answers undefined until a view with the navId 'graph' is in the plugin
 * store, and that the answer then sets both the view and the focused note.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { lazyPluginView } from '../../store/plugins/pluginViews';
import { usePluginViewStore } from '../../store/plugins/usePluginViewStore';
import { useStore } from '../../store/useStore';
import { useShowInGraph } from './useShowInGraph';

it('leads to the graph once a plugin offers it', async () => {
  const { result } = await act(async () => renderHook(() => useShowInGraph(4)));
  expect(result.current).toBeUndefined();

  const names = { viewId: 'v', pluginId: 'p', title: '', tooltip: '', surface: '', modulePath: '' };
  const view = { ...names, navId: 'graph', icon: null, lazyComponent: lazyPluginView('p', '') };
  // Inside act the hook renders again before result.current is read.
  act(() => usePluginViewStore.setState({ views: new Map([['v', view]]) }));
  result.current?.();
  expect(useStore.getState()).toMatchObject({ currentView: 'graph', graphFocusRequest: { noteId: 4 } });
});
