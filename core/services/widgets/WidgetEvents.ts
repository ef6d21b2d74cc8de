/*
 * Broadcasts three kinds of change on fixed channels; the payloads say what has changed, and two
 * of them when, but do not carry the new content.
 */
import type { WidgetListChange } from '../../../common/types/widgets/widgetEvent';
import type { Broadcast } from '../../utils/windows/broadcast';

/** Tells all windows what has changed. */
export class WidgetEvents {
  constructor(private readonly broadcast: Broadcast) {}

  listChanged(reason: WidgetListChange['reason']): void {
    this.broadcast('widget:list-changed', { at: Date.now(), reason });
  }

  dataChanged(instanceId: string, collection: string): void {
    this.broadcast('widget:data-changed', { instanceId, collection, at: Date.now() });
  }

  todosChanged(): void {
    this.broadcast('todo:changed', { source: 'widget' });
  }
}
