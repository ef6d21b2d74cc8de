import { readRuntimeAsset } from './runtimeAssets';
import { buildWidgetDocument, WIDGET_CSP } from './widgetDocument';

/** What the `app://` routes need to show a widget in a frame. */
export const widgetRuntime = { WIDGET_CSP, buildWidgetDocument, readRuntimeAsset } as const;
