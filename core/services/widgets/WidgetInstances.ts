/*
 * Keeps the life of an instance, from creation and naming through soft deletion to restoring or
 * the final purge. Rows are read and written through the DAO, widgets are looked up through
 * `StoredWidgets`, and each change is announced only after its write has succeeded, so a call that
 * throws sends no event. No timer removes expired instances: that happens when the instances of a
 * widget are listed.
 */
import type { WidgetInstance } from '../../../common/types/widgets/widget';
import type {
  InstanceChoice,
  InstanceSummary,
  WidgetSummary,
} from '../../../common/types/widgets/widgetSummary';
import type { WidgetDAO } from '../../dao/WidgetDAO';
import type { StoredWidgets } from './StoredWidgets';
import { trimmedText } from './trimmedText';
import { orNotFound, WidgetError } from './WidgetError';
import type { WidgetEvents } from './WidgetEvents';

export const NO_INSTANCE = '实例不存在';
const KEEP_DELETED_MS = 30 * 24 * 60 * 60 * 1000;
const WITH_DELETED = { includeDeleted: true } as const;
/**
 * Both fields are written together, so a restored row keeps no old deletion time.
 */
const LIVE = { isDeleted: false, deletedAt: null } as const;

export interface InstanceWithWidget {
  readonly instance: InstanceSummary;
  readonly widget: WidgetSummary;
}

/** The uses of the widgets, each with data of its own. A deleted one can be restored for 30 days. */
export class WidgetInstances {
  constructor(
    private readonly dao: WidgetDAO,
    private readonly widgets: StoredWidgets,
    private readonly events: WidgetEvents,
  ) {}

  list(widgetId: string, deleted: boolean): InstanceSummary[] {
    // Comes before the query, so that expired instances are not in the result. It covers all
    // widgets, not just the one asked for.
    this.purgeExpired();
    const { id } = this.widgets.find(widgetId);
    return this.dao.listInstances(id, { deleted }).map((instance) => this.summarize(instance));
  }

  listAll(): InstanceChoice[] {
    const widgets = new Map(this.widgets.list().map((widget) => [widget.id, widget]));
    return this.dao.listAllInstances().flatMap((instance) => {
      const widget = widgets.get(instance.widgetId);
      // An empty array makes `flatMap` drop an instance whose widget is not in the list.
      if (!widget) return [];
      const { icon, sizes } = widget.manifest;
      return { ...instance, widgetName: widget.name, widgetIcon: icon, sizes };
    });
  }

  /** Those of deleted widgets, which have no page that could list them. */
  listOrphaned(): WidgetInstance[] {
    // Expired instances are filtered out here, not purged, so this call leaves the database as it
    // is.
    const expired = new Set(this.findExpired().map(({ id }) => id));
    return this.dao.listAllInstances(WITH_DELETED).filter((instance) => {
      if (!instance.isDeleted || expired.has(instance.id)) return false;
      return this.dao.getWidget(instance.widgetId, WITH_DELETED)?.isDeleted;
    });
  }

  /** Deleted ones too. */
  get(id: string): InstanceWithWidget {
    const instance = this.find(id);
    const widget = orNotFound(this.dao.getWidget(instance.widgetId, WITH_DELETED), '组件不存在');
    return { instance: this.summarize(instance), widget: this.widgets.summarize(widget) };
  }

  /** Of deleted ones too. */
  getCode(id: string): string | null {
    const instance = this.dao.getInstance(id, WITH_DELETED);
    // A missing instance or widget gives null, but empty code stays an empty string.
    return (instance && this.dao.getWidget(instance.widgetId, WITH_DELETED)?.code) ?? null;
  }

  create(widgetId: string, givenName?: string): WidgetInstance {
    const widget = this.widgets.find(widgetId);
    // A blank name falls through to the numbered one: with one instance there, "Ledger" gives
    // "Ledger 2".
    const name = readName(givenName) || `${widget.name} ${this.dao.listInstances(widget.id).length + 1}`;
    const instance = this.dao.insertInstance({ widgetId: widget.id, name });
    this.events.listChanged('instance-created');
    return instance;
  }

  rename(id: string, givenName: string): WidgetInstance {
    const name = readName(givenName);
    if (!name) throw new WidgetError('INVALID_NAME', '实例名称不能为空');
    const instance = orNotFound(this.dao.updateInstance(id, { name }), NO_INSTANCE);
    this.events.listChanged('instance-renamed');
    return instance;
  }

  delete(id: string): true {
    // Looks among the live ones only, so deleting twice throws and cannot start the 30 days again.
    orNotFound(this.dao.getInstance(id), NO_INSTANCE);
    this.dao.updateInstance(id, { isDeleted: true, deletedAt: Date.now() });
    this.events.listChanged('instance-deleted');
    return true;
  }

  /** A deleted widget comes back with it, without its other instances. */
  restore(id: string): true {
    const { widgetId } = this.find(id);
    // One transaction, so that the instance never comes back while its widget stays deleted.
    this.dao.inTransaction(() => {
      if (this.dao.getWidget(widgetId, WITH_DELETED)?.isDeleted) this.dao.updateWidget(widgetId, LIVE);
      this.dao.updateInstance(id, LIVE);
    });
    this.events.listChanged('instance-restored');
    return true;
  }

  private find(id: string): WidgetInstance {
    return orNotFound(this.dao.getInstance(id, WITH_DELETED), NO_INSTANCE);
  }

  private summarize(instance: WidgetInstance): InstanceSummary {
    return {
      ...instance,
      recordCount: this.dao.countRecords(instance.id),
      notes: this.dao.findLinkingNotes(instance.id),
    };
  }

  private purgeExpired(): void {
    for (const { id } of this.findExpired()) this.dao.purgeInstance(id);
  }

  private findExpired(): WidgetInstance[] {
    return this.dao.listInstancesDeletedBefore(Date.now() - KEEP_DELETED_MS);
  }
}

/**
 * Missing names become empty text, not the word "undefined". Spaces are trimmed before the cut to
 * 80 characters.
 */
function readName(name: string | undefined): string {
  return trimmedText(String(name ?? ''), 80);
}
