import type { AppResponse } from '../../shell';
import { Refusal } from './answers';

/** What is asked of the widget service. */
export interface WidgetCode {
  /** The code of an instance's widget, or of a draft. */
  getCodeForRuntime(id: string): string | null | undefined;
}

/** Turns a widget's code into the document of its frame, and holds the files that such documents load. */
export interface WidgetRuntime {
  readonly WIDGET_CSP: string;
  readRuntimeAsset(name: string): { readonly body: string | Uint8Array; readonly type: string } | null;
  buildWidgetDocument(code: string, params: URLSearchParams): string;
}

export function serveRuntimeAsset(name: string, runtime: WidgetRuntime): AppResponse {
  const asset = runtime.readRuntimeAsset(name);
  if (!asset) throw new Refusal(404, 'Not found');
  return {
    status: 200,
    headers: {
      'Content-Type': asset.type,
      'Cache-Control': 'no-cache',
      'Access-Control-Allow-Origin': '*',
    },
    body: asset.body,
  };
}

/** `widget/<id>/...`: the rest of the path means nothing. */
export function serveWidgetDocument(
  relativePath: string,
  params: URLSearchParams,
  widgets: WidgetCode | undefined,
  runtime: WidgetRuntime,
): AppResponse {
  const id = decodeURIComponent(relativePath.split('/')[1] ?? '');
  const code = widgets?.getCodeForRuntime(id);
  if (!code) throw new Refusal(404, 'Widget not found');
  return {
    status: 200,
    headers: {
      'Content-Type': 'text/html; charset=utf-8',
      'Content-Security-Policy': runtime.WIDGET_CSP,
      'Cache-Control': 'no-store',
    },
    body: runtime.buildWidgetDocument(code, params),
  };
}
