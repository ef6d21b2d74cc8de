import { toPageAddress } from '../../../../common/addresses';
import { parseManifest } from '../manifest';
import { libraryAsset, SDK_ASSET, STYLE_ASSET } from './runtimeAssets';

/** A widget loads the runtime and what it holds itself. Its only way to the network leads through the core. */
export const WIDGET_CSP = [
  "default-src 'none'",
  // The frame sends no key, so of this origin it gets the runtime and nothing else.
  "script-src 'self' 'unsafe-inline'",
  "style-src 'self' 'unsafe-inline'",
  'img-src data: blob:',
  'media-src data: blob:',
  'font-src data:',
  "form-action 'none'",
  "base-uri 'none'",
  // Holds even where a page forgets to sandbox its frame.
  'sandbox allow-scripts allow-forms',
].join('; ');

const LEADING_DOCTYPE = /^\s*<!doctype[^>]*>/i;

/**
 * The runtime goes in front of all that the widget has written, whatever shape that has: the browser opens a `head` for
 * it by itself. It takes no line of its own, so that the lines in a stack are those of the widget's code, and nothing
 * of the address's query goes in, so that columns are the same wherever the widget is shown.
 */
export function buildWidgetDocument(code: string): string {
  const [doctype = ''] = LEADING_DOCTYPE.exec(code) ?? [];
  const libraries = [...new Set(parseManifest(code).manifest.libs)].map(libraryAsset);
  const runtime = [
    `<link rel="stylesheet" href="${assetAddress(STYLE_ASSET)}">`,
    // To the frame these are foreign scripts. Without `crossorigin` it would learn nothing of their errors.
    ...[SDK_ASSET, ...libraries].map((name) => `<script crossorigin src="${assetAddress(name)}"></script>`),
  ];
  return (doctype || '<!doctype html>') + runtime.join('') + code.slice(doctype.length);
}

function assetAddress(name: string): string {
  return toPageAddress(`app://widget-runtime/${name}`);
}
