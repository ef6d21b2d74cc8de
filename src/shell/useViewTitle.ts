/*
 * Derives the title of the current view from the main, widget and plugin stores. Every hook runs
 * on each render, as React requires, and only then is one of the results chosen: widget first,
 * then plugin view, then built-in name, then the program's name.
 */
import { inOneLine } from '../../common/cutText';
import { findSettingsSection } from '../settings/sections';
import { usePluginViewByNav } from '../store/plugins/usePluginViewStore';
import { useStore } from '../store/useStore';
import { parseWidgetViewId, useWidgetStore } from '../store/widgets';
import { PROGRAM_NAME } from './useDocumentTitle';

const VIEW_NAMES: Readonly<Record<string, string>> = {
  notes: '笔记',
  todo: '待办',
  calendar: '日历',
  timeline: '时间轴',
  profile: '首页',
  ai: 'ZezarAI',
};

/** What the main window shows, in a word or two. */
export function useViewTitle(): string {
  const view = useStore((state) => state.currentView);
  const widgetId = parseWidgetViewId(view);
  // Selecting just the name avoids a new render when other widget data changes. A null id matches
  // no widget.
  const widgetName = useWidgetStore(({ widgets }) => widgets.find(({ id }) => id === widgetId)?.name);
  const pluginView = usePluginViewByNav(view);
  const builtInTitle = useStore(({ noteTrashOpen, settingsTabValue, pluginStoreFilters }) => {
    if (view === 'notes' && noteTrashOpen) return '回收站';
    if (view === 'settings') {
      const section = findSettingsSection(settingsTabValue);
      return section ? `设置 · ${section.name}` : '设置';
    }
    if (view === 'plugins') return pluginStoreFilters.type === 'widget' ? '组件' : '插件';
    // Object.hasOwn keeps inherited names such as "constructor" from answering with a function.
    return Object.hasOwn(VIEW_NAMES, view) ? VIEW_NAMES[view] : undefined;
  });

  // A widget that is gone, or not loaded yet, gets the general name.
  if (widgetId !== null) return inOneLine(widgetName ?? '组件');
  return pluginView?.title ?? builtInTitle ?? PROGRAM_NAME;
}
