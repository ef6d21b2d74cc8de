import type { WidgetInstance, WidgetItem, WidgetVersion } from '../../common/types/widgets/widget';
import type { InstanceSummary } from '../../common/types/widgets/widgetSummary';
import { getInstance } from './DatabaseManager';
import { TRASH_START } from './trashStart';
import { InstanceLinks } from './widgets/InstanceLinks';
import { instanceTable } from './widgets/instances';
import { getCodeStamp, widgetTable } from './widgets/items';
import type { Described, Patch } from './widgets/NamedTable';
import * as syncRecords from './widgets/syncRecords';
import * as versions from './widgets/versions';
import { WidgetRecords } from './widgets/WidgetRecords';

/** Widgets taken over from an older layout can have a number for an id, and callers may give it as one. */
type Id = string | number;

interface DeletedOption {
  readonly includeDeleted?: boolean;
}

/** Widgets, their instances, the instances' records and the versions of the code. */
export class WidgetDAO extends WidgetRecords {
  private readonly links = new InstanceLinks();

  constructor(override readonly manager = getInstance()) {
    super(manager);
  }

  listWidgets({ includeDeleted = false }: DeletedOption = {}): WidgetItem[] {
    return widgetTable.listAll(this.getDB(), includeDeleted);
  }

  getWidget(id: Id, { includeDeleted = false }: DeletedOption = {}): WidgetItem | null {
    return widgetTable.get(this.getDB(), String(id), includeDeleted);
  }

  /** Changes whenever the code does, and is read without the code. Null unless the widget is live. */
  getCodeStamp(id: Id): string | null {
    return getCodeStamp(this.getDB(), String(id));
  }

  insertWidget(widget: Partial<WidgetItem>): WidgetItem {
    return widgetTable.insert(this.getDB(), { ...widget, pinned: widget.pinned ?? true });
  }

  /** Finds deleted widgets too. */
  updateWidget(id: Id, patch: Patch<WidgetItem>): WidgetItem | null {
    return widgetTable.update(this.getDB(), String(id), patch);
  }

  /** The widget's live instances, or only the deleted ones. */
  listInstances(widgetId: Id, { deleted = false }: { readonly deleted?: boolean } = {}): WidgetInstance[] {
    const condition = 'widget_id = ? AND is_deleted = ?';
    return instanceTable.list(this.getDB(), condition, String(widgetId), Number(deleted));
  }

  listAllInstances({ includeDeleted = false }: DeletedOption = {}): WidgetInstance[] {
    return instanceTable.listAll(this.getDB(), includeDeleted);
  }

  getInstance(id: Id, { includeDeleted = false }: DeletedOption = {}): WidgetInstance | null {
    return instanceTable.get(this.getDB(), String(id), includeDeleted);
  }

  insertInstance(instance: Pick<WidgetInstance, 'widgetId'> & Partial<WidgetInstance>): WidgetInstance {
    return instanceTable.insert(this.getDB(), instance);
  }

  /** Finds deleted instances too. */
  updateInstance(id: Id, patch: Patch<WidgetInstance>): WidgetInstance | null {
    return instanceTable.update(this.getDB(), String(id), patch);
  }

  listInstancesDeletedBefore(time: number): WidgetInstance[] {
    const condition = `is_deleted = 1 AND deleted_at < ? AND ${TRASH_START} < datetime(? / 1000, 'unixepoch')`;
    return instanceTable.list(this.getDB(), condition, time, time);
  }

  /** Removes the instance for good, with all its records. */
  purgeInstance(id: Id): void {
    this.inTransaction(() => {
      this.dropRecords(String(id));
      this.prepare('DELETE FROM widget_instances WHERE id = ?').run(String(id));
    });
  }

  /** The live notes that link to the instance, latest change first. */
  findLinkingNotes(instanceId: string): InstanceSummary['notes'] {
    return this.links.findNotes(this.getDB(), instanceId);
  }

  exportForSync(instanceId: string): syncRecords.WidgetSyncRecord[] {
    return syncRecords.exportForSync(this.getDB(), instanceId);
  }

  /** Answers how many records were taken over. */
  mergeFromSync(instanceId: string, remote: readonly syncRecords.RemoteRecord[]): number {
    return syncRecords.mergeFromSync(this.getDB(), instanceId, remote);
  }

  upsertWidgetFromSync(widget: Described<WidgetItem>): void {
    widgetTable.upsert(this.getDB(), widget);
  }

  upsertInstanceFromSync(instance: Pick<WidgetInstance, 'widgetId'> & Described<WidgetInstance>): void {
    instanceTable.upsert(this.getDB(), instance);
  }

  addVersion(widgetId: Id, code: string, note = ''): number {
    return versions.addVersion(this.getDB(), String(widgetId), code, note);
  }

  latestVersion(widgetId: Id): number {
    return versions.latestVersion(this.getDB(), String(widgetId));
  }

  listVersions(widgetId: Id): WidgetVersion[] {
    return versions.listVersions(this.getDB(), String(widgetId));
  }

  getVersion(widgetId: Id, version: number): versions.WidgetVersionCode | null {
    return versions.getVersion(this.getDB(), String(widgetId), version);
  }
}
