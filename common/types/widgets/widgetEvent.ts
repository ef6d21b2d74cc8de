/** Widgets or instances were made, changed or removed. */
export interface WidgetListChange {
  readonly at: number;
  readonly reason:
    | 'widget-created'
    | 'widget-updated'
    | 'widget-pinned'
    | 'widget-deleted'
    | 'widget-approved'
    | 'widget-network-approved'
    | 'widget-network-declined'
    | 'instance-created'
    | 'instance-renamed'
    | 'instance-deleted'
    | 'instance-restored'
    | 'sync';
}

export interface WidgetDataChange {
  readonly instanceId: string;
  /** "*" stands for any collection. */
  readonly collection: string;
  readonly at: number;
}

/** Something that a running widget is told: so far, that one of its reminders fell due. */
export interface WidgetEvent {
  readonly instanceId: string;
  readonly event: 'schedule';
  readonly payload: WidgetReminder;
}

interface WidgetReminder {
  readonly id: string;
  readonly title: string;
  readonly body: string;
  /** What the widget stored with the reminder: an object, a list or null. */
  readonly data: unknown;
  /** When it was delivered, which may be later than it was due. */
  readonly at: number;
}
