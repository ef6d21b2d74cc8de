import { useEffect, useMemo } from 'react';
import { create } from 'zustand';
import type { StoreEvent } from '../../../common/types/plugins/pluginStore';
import { listInstalledPlugins, onPluginEvent } from '../../api/plugins';
import { collectPluginViews, keepLoadedViews, type PluginView, type PluginViews } from './pluginViews';

interface PluginViewStore {
  readonly views: PluginViews;
  /** The first refresh is over, whatever came of it. */
  readonly initialized: boolean;
  refresh(): Promise<void>;
}

/** What can bring or take away a view. */
export const PLUGIN_VIEW_REFRESH_EVENTS: readonly StoreEvent['type'][] = [
  'installed',
  'uninstalled',
  'enabled',
  'disabled',
  'ready',
  'stopped',
  'error',
  'restarted',
];

/** The screens that plugins add to the program. */
export const usePluginViewStore = create<PluginViewStore>()((set, get) => ({
  views: new Map(),
  initialized: false,
  refresh: async () => {
    try {
      const found = collectPluginViews(await listInstalledPlugins());
      const views = keepLoadedViews(get().views, found);
      if (views !== get().views || !get().initialized) set({ views, initialized: true });
    } catch (error) {
      console.error('[PluginViews] refresh failed:', error);
      set({ initialized: true });
    }
  },
}));

let isFollowing = false;

/** Loads the views once for the page, and follows the plugins from then on. */
export function ensurePluginViewsLoaded(): void {
  if (isFollowing) return;
  isFollowing = true;
  const { refresh } = usePluginViewStore.getState();
  onPluginEvent(({ type }) => {
    if (PLUGIN_VIEW_REFRESH_EVENTS.includes(type)) void refresh();
  });
  void refresh();
}

/** The views for a place, such as "main:view" for the navigation rail. */
export function usePluginViewsBySurface(surface: string): readonly PluginView[] {
  useEffect(ensurePluginViewsLoaded, []);
  const views = usePluginViewStore((state) => state.views);
  return useMemo(() => [...views.values()].filter((view) => view.surface === surface), [views, surface]);
}

/** The view that the main window shows under a name. */
export function usePluginViewByNav(navId: string): PluginView | null {
  useEffect(ensurePluginViewsLoaded, []);
  return usePluginViewStore(({ views }) => [...views.values()].find((view) => view.navId === navId) ?? null);
}
