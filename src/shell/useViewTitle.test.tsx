import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import type { PluginSnapshot } from '../../common/types/plugins/plugin';
import type { ListedWidget } from '../../common/types/widgets/widgetSummary';
import { collectPluginViews } from '../store/plugins/pluginViews';
import { usePluginViewStore } from '../store/plugins/usePluginViewStore';
import { useStore } from '../store/useStore';
import { useWidgetStore } from '../store/widgets';
import { toDocumentTitle } from './useDocumentTitle';
import { useViewTitle } from './useViewTitle';

afterEach(() => {
  cleanup();
  // With true, setState replaces the state instead of merging, so nothing a case added is left for
  // the next one.
  useStore.setState(useStore.getInitialState(), true);
});

function Title() {
  return toDocumentTitle(useViewTitle());
}

/**
 * The plugin case changes only the type and keeps the other filters as they start.
 */
const filters = useStore.getState().pluginStoreFilters;

// An open trash counts only in the notes view, and an unknown settings tab leaves the bare section
// name. "constructor" is a property that plain objects inherit, so it must not be found among the
// view names.
it.each([
  [{ currentView: 'notes' }, '笔记 - Zezar'],
  [{ currentView: 'notes', noteTrashOpen: true }, '回收站 - Zezar'],
  [{ currentView: 'todo', noteTrashOpen: true }, '待办 - Zezar'],
  [{ currentView: 'settings', settingsTabValue: 9 }, '设置 · MCP 服务 - Zezar'],
  [{ currentView: 'settings', settingsTabValue: 99 }, '设置 - Zezar'],
  [{ currentView: 'plugins' }, '插件 - Zezar'],
  [{ currentView: 'plugins', pluginStoreFilters: { ...filters, type: 'widget' as const } }, '组件 - Zezar'],
  [{ currentView: 'widget:deleted' }, '组件 - Zezar'],
  [{ currentView: 'constructor' }, 'Zezar'],
])('the window that shows %o is titled "%s"', (state, title) => {
  useStore.setState(state);
  expect(render(<Title />).container.textContent).toBe(title);
});

it('names a widget, and a view that a plugin brings', () => {
  const widget = { id: 'habits', name: '习惯' } as ListedWidget; // as far as this is about it
  useWidgetStore.setState({ widgets: [widget] });
  const capabilities = { views: [{ id: 'map', navId: 'graph', title: '关系图', viewModule: 'map.js' }] };
  const plugin = { id: 'map', enabled: true, manifest: { capabilities } } as unknown as PluginSnapshot;
  // The view is found by its navId "graph", not by its id "map".
  usePluginViewStore.setState({ views: collectPluginViews([plugin]) });

  const { container, rerender } = render(<Title />);
  // One mounted component goes through both views, which also shows that the title follows a
  // change of currentView.
  const titles = ['widget:habits', 'graph'].map((currentView) => {
    act(() => useStore.setState({ currentView }));
    rerender(<Title />);
    return container.textContent;
  });
  expect(titles).toEqual(['习惯 - Zezar', '关系图 - Zezar']);
});
