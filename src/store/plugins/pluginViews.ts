import { type ComponentType, type LazyExoticComponent, lazy } from 'react';
import { toPageAddress } from '../../../common/addresses';
import { isRecord } from '../../../common/isRecord';
import type { DeclaredView, PluginSnapshot } from '../../../common/types/plugins/plugin';
import { loadPluginKit } from './pluginKit';

/** A screen of a plugin that is on. */
export interface PluginView {
  readonly viewId: string;
  readonly pluginId: string;
  readonly title: string;
  readonly tooltip: string;
  /** The name of an icon. */
  readonly icon: string | null;
  /** The place that offers it. */
  readonly surface: string;
  /** The view of the main window that shows it. */
  readonly navId: string;
  readonly modulePath: string;
  readonly lazyComponent: LazyExoticComponent<ComponentType>;
}

/** By view id. */
export type PluginViews = ReadonlyMap<string, PluginView>;

/** Of views with the same id the last one counts. */
export function collectPluginViews(
  plugins: readonly Pick<PluginSnapshot, 'id' | 'enabled' | 'manifest'>[],
): PluginViews {
  const views = plugins
    .filter((plugin) => plugin?.enabled)
    .flatMap(({ id, manifest }) => listDeclaredViews(manifest).map((view) => toPluginView(id, view)));
  return new Map(views.map((view) => [view.viewId, view]));
}

/**
 * The views with the present entry of each that still loads the same module: a new one would load it anew, while it is on
 * screen. When all are the same, the present map itself.
 */
export function keepLoadedViews(present: PluginViews, found: PluginViews): PluginViews {
  const merged = new Map([...found].map(([id, view]) => [id, findLoaded(present, view) ?? view]));
  const isSame = merged.size === present.size && [...merged].every(([id, view]) => view === present.get(id));
  return isSame ? present : merged;
}

/** Loads the module of a view when it is first drawn. */
export function lazyPluginView(
  pluginId: string,
  viewModule: string,
  importModule: (address: string) => Promise<unknown> = importWithKit,
): LazyExoticComponent<ComponentType> {
  const url = `app://plugin/${pluginId}/${viewModule}`;
  return lazy(async () => {
    const module = await importModule(toPageAddress(url));
    const component = (isRecord(module) && module.default) || module;
    if (isComponent(component)) return { default: component };
    throw new Error(`Plugin view module did not export a default component: ${url}`);
  });
}

/** A view takes the kit from the page as soon as its module runs. */
async function importWithKit(address: string): Promise<unknown> {
  await loadPluginKit();
  return import(/* @vite-ignore */ address);
}

/** Nobody checks what a plugin declares here before it arrives. */
function listDeclaredViews(manifest: PluginSnapshot['manifest']): readonly DeclaredView[] {
  const views: unknown = manifest?.capabilities?.views;
  return Array.isArray(views) ? views.filter((view) => view?.id && view.viewModule) : [];
}

function toPluginView(pluginId: string, view: DeclaredView): PluginView {
  const { id, viewModule, title, tooltip, icon, surface, navId } = view;
  return {
    viewId: id,
    pluginId,
    title: title || id,
    tooltip: tooltip || title || id,
    icon: icon || null,
    surface: surface || 'main:view',
    navId: navId || id,
    modulePath: viewModule,
    lazyComponent: lazyPluginView(pluginId, viewModule),
  };
}

function findLoaded(
  present: PluginViews,
  { viewId, pluginId, modulePath }: PluginView,
): PluginView | undefined {
  const view = present.get(viewId);
  return view?.pluginId === pluginId && view.modulePath === modulePath ? view : undefined;
}

function isComponent(value: unknown): value is ComponentType {
  return typeof value === 'function' || isRecord(value);
}
