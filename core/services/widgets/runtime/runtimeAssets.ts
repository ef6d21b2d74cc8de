import { readFileSync } from 'node:fs';
import { type WidgetLibrary, widgetLibraries } from '../../../../common/types/widgets/widget';

/** Beside the built core, where the build puts them. */
const ASSET_FOLDER = new URL('./widget-runtime/', import.meta.url);

export const SDK_ASSET = 'sdk.js';
export const STYLE_ASSET = 'base.css';

export function libraryAsset(library: WidgetLibrary): string {
  return `lib/${library.replace(/\.js$/, '')}.js`;
}

const ASSETS = new Set([SDK_ASSET, STYLE_ASSET, ...widgetLibraries.map(libraryAsset)]);

/** Anybody may ask for these without a key, so only known names reach the disk. */
export function readRuntimeAsset(name: string): { readonly body: Uint8Array; readonly type: string } | null {
  if (!ASSETS.has(name)) return null;
  const type = name === STYLE_ASSET ? 'text/css' : 'text/javascript';
  return { body: readFileSync(new URL(name, ASSET_FOLDER)), type: `${type}; charset=utf-8` };
}
