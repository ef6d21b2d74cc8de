import type { WidgetManifest } from '../../../common/types/widgets/widget';
import type { WidgetDAO } from '../../dao/WidgetDAO';
import { parseManifest } from './manifest';

/** Every call of a widget needs its manifest, and must not read megabytes of code for it. */
export class LiveManifests {
  private readonly known = new Map<string, { readonly stamp: string; readonly manifest: WidgetManifest }>();

  constructor(private readonly dao: WidgetDAO) {}

  /** Null unless the widget is live. The database is asked each time, for the sync writes past the service. */
  get(widgetId: string): WidgetManifest | null {
    const stamp = this.dao.getCodeStamp(widgetId);
    if (stamp === null) return null;
    const known = this.known.get(widgetId);
    if (known?.stamp === stamp) return known.manifest;

    const { manifest } = parseManifest(this.dao.getWidget(widgetId)?.code);
    this.known.set(widgetId, { stamp, manifest });
    return manifest;
  }
}
