/*
 * Offers everything about widgets on one object and hands the work to the parts that
 * `assembleWidgetParts` builds. Most methods pass their arguments straight to one part, which
 * checks them and throws. A few join several: creating a widget can end a draft, the code to run
 * comes from drafts or instances depending on the id, and the store methods turn registry entries
 * into widgets or drafts. Calls from widgets and records from the AI receive the whole set of
 * parts. The service itself holds no state beyond these references.
 */
import type { RegistryEntry } from '../../../common/types/plugins/pluginStore';
import type { WidgetInstance, WidgetVersion } from '../../../common/types/widgets/widget';
import type {
  InstanceChoice,
  InstanceSummary,
  ListedWidget,
  StoreWidgetEntry,
  WidgetCodeChange,
  WidgetCreation,
  WidgetSummary,
  WidgetSurface,
  WidgetUsage,
  WidgetWithCode,
} from '../../../common/types/widgets/widgetSummary';
import { isDraftId } from '../../../common/widgetDraftId';
import type { WidgetDAO } from '../../dao/WidgetDAO';
import { applyPatches } from './applyPatches';
import { assembleWidgetParts, type WidgetParts, type WidgetServiceOptions } from './assemble';
import { addRecordsFromAI } from './calls/data';
import { handleCall } from './calls/handleCall';
import type { Params } from './calls/types';
import { parseManifest } from './manifest';
import type { NewWidget } from './StoredWidgets';
import type { PathResolver } from './storeWidgets';
import { describeStoreEntry, readStoreCode, toNewWidget, updateFromStore } from './storeWidgets';
import { validateCode } from './validateCode';
import type { DraftOptions, SaveOptions, WidgetDraft } from './WidgetDrafts';
import type { InstanceWithWidget } from './WidgetInstances';

/**
 * Widgets are small applications in one HTML document each. Their instances own the data, and whatever shows a widget
 * names an instance or a draft. Failures are thrown as `WidgetError`s, and only `handleRpc` ever waits.
 */
export class WidgetService {
  readonly dao: WidgetDAO;
  readonly parseManifest = parseManifest;
  readonly validateCode = validateCode;
  readonly applyPatches = applyPatches;
  readonly isDraftId = isDraftId;
  private readonly parts: WidgetParts;

  constructor(options: WidgetServiceOptions) {
    this.parts = assembleWidgetParts(options);
    this.dao = this.parts.dao;
  }

  listWidgets(): ListedWidget[] {
    return this.parts.widgets.list();
  }

  getWidget(id: string, options: { readonly withCode: false }): WidgetSummary;
  getWidget(id: string, options?: { readonly withCode: true }): WidgetWithCode;
  getWidget(id: string, { withCode = true } = {}): WidgetSummary | WidgetWithCode {
    const widget = this.parts.widgets.find(id);
    // Spreading `false` adds nothing, so without the code the result has no `code` key at all.
    return { ...this.parts.widgets.summarize(widget), ...(withCode && { code: widget.code }) };
  }

  /**
   * The draft is discarded only after the widget exists: creation may still need the records under
   * the draft's id, and if it throws, the draft stays for another attempt. `saveDraft` does not
   * pass through here and does its own cleaning up.
   */
  createWidget(widget: NewWidget): WidgetCreation {
    const creation = this.parts.widgets.create(widget);
    if (widget.draftId) this.discardDraft(widget.draftId);
    return creation;
  }

  /**
   * The note is stored with the new version and appears in `listVersions`.
   */
  updateWidgetCode(id: string, code: string, versionNote = '修改'): WidgetCodeChange {
    return this.parts.widgets.updateCode(id, code, versionNote);
  }

  setPinned(id: string, pinned: boolean): true {
    return this.parts.widgets.setPinned(id, pinned);
  }

  listVersions(id: string): WidgetVersion[] {
    return this.parts.widgets.listVersions(id);
  }

  rollback(id: string, version: number): WidgetCodeChange {
    return this.parts.widgets.rollback(id, version);
  }

  deleteWidget(id: string): true {
    return this.parts.widgets.delete(id);
  }

  approve(id: string): true {
    return this.parts.widgets.approve(id);
  }

  approveNetwork(id: string): true {
    return this.parts.widgets.approveNetwork(id);
  }

  declineNetwork(id: string): true {
    return this.parts.widgets.declineNetwork(id);
  }

  getAiUsage(id: string): WidgetUsage {
    return this.parts.aiQuota.usage(id);
  }

  getStorage(widgetId: string, key: string, fallback?: unknown): unknown {
    return this.parts.storage.get(widgetId, key, fallback);
  }

  setStorage(widgetId: string, key: string, value: unknown): void {
    this.parts.storage.set(widgetId, key, value);
  }

  /** First removes, of all widgets, the instances that were deleted more than 30 days ago. */
  listInstances(widgetId: string, { deleted = false } = {}): InstanceSummary[] {
    return this.parts.instances.list(widgetId, deleted);
  }

  listAllInstances(): InstanceChoice[] {
    return this.parts.instances.listAll();
  }

  listOrphanedInstances(): WidgetInstance[] {
    return this.parts.instances.listOrphaned();
  }

  /** Finds deleted ones too. */
  getInstance(id: string): InstanceWithWidget {
    return this.parts.instances.get(id);
  }

  createInstance(widgetId: string, name?: string): WidgetInstance {
    return this.parts.instances.create(widgetId, name);
  }

  renameInstance(id: string, name: string): WidgetInstance {
    return this.parts.instances.rename(id, name);
  }

  deleteInstance(id: string): true {
    return this.parts.instances.delete(id);
  }

  restoreInstance(id: string): true {
    return this.parts.instances.restore(id);
  }

  /** The document that the frame of an instance or a draft runs. */
  getCodeForRuntime(ref: string): string | null {
    // The form of the id alone decides where to look. An expired draft gives null, as an unknown
    // instance does; neither throws.
    return isDraftId(ref) ? (this.getDraft(ref)?.code ?? null) : this.parts.instances.getCode(ref);
  }

  handleRpc(
    ref: string,
    method: string,
    params: Params = {},
    { placement }: { readonly placement?: WidgetSurface } = {},
  ): Promise<unknown> {
    // An empty placement also becomes "default", because `||` is used and not `??`.
    return handleCall({ ref, method, params, placement: placement || 'default' }, this.parts);
  }

  addRecordsFromAI(instanceId: string, collection: string, records: readonly unknown[]): number {
    // Inside the method this name means the imported function, so the call does not recurse.
    return addRecordsFromAI(instanceId, collection, records, this.parts);
  }

  /**
   * The constructor does not call this, so the owner of the service has to, and to pair it with
   * `stopScheduler`.
   */
  startScheduler(): void {
    this.parts.scheduler.start();
  }

  stopScheduler(): void {
    this.parts.scheduler.stop();
  }

  /**
   * Invalid code throws before anything is stored. Otherwise drafts older than six hours are
   * dropped first, then the new one is kept and its id returned.
   */
  createDraft(code: string, options: DraftOptions = {}): string {
    return this.parts.drafts.create(code, options);
  }

  /**
   * Replaces the code and restarts the six hours; the records and the base version stay. It throws
   * if the draft is gone or the code is invalid, and in the second case the old code remains.
   */
  updateDraft(id: string, code: string): string {
    return this.parts.drafts.update(id, code);
  }

  getDraft(id: string): WidgetDraft | null {
    return this.parts.drafts.get(id);
  }

  /**
   * True for any id in the form of a draft's, even when that draft is already gone.
   */
  discardDraft(id: string): boolean {
    return this.parts.drafts.discard(id);
  }

  pruneDrafts(): void {
    this.parts.drafts.prune();
  }

  /**
   * Gives a code change if the draft was made for a widget, otherwise a creation. A draft begun at
   * version 1 throws a conflict once the widget is at version 2, and is kept.
   */
  saveDraft(id: string, options: SaveOptions = {}): WidgetCodeChange | WidgetCreation {
    return this.parts.drafts.save(id, options);
  }

  listStoreWidgets(entries: readonly RegistryEntry[], resolvePath: PathResolver): StoreWidgetEntry[] {
    // Read once and shared by all entries, so they are compared with the same state.
    const widgets = this.dao.listWidgets();
    return entries.map((entry) => describeStoreEntry(entry, resolvePath, widgets));
  }

  /**
   * Does not look for an earlier installation: each call creates another widget, even for the same
   * entry.
   */
  installFromStore(entry: RegistryEntry, resolvePath: PathResolver): WidgetCreation {
    return this.createWidget(toNewWidget(entry, resolvePath));
  }

  updateFromStore(entries: readonly RegistryEntry[], resolvePath: PathResolver): void {
    updateFromStore(entries, resolvePath, { dao: this.dao, widgets: this.parts.widgets });
  }

  /**
   * The draft belongs to no widget, so the code can run without being installed.
   */
  createStorePreview(entry: RegistryEntry, resolvePath: PathResolver): string {
    return this.createDraft(readStoreCode(entry, resolvePath));
  }
}
