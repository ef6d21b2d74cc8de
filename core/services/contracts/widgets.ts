import type {
  DesktopCard,
  DesktopCardAppearance,
  DesktopCardLayer,
  DesktopCardSettings,
  DesktopCardSize,
  DesktopCardTarget,
  DesktopPinAnswer,
} from '../../../common/types/desktopCard';
import type { RegistryEntry } from '../../../common/types/pluginStore';
import type { WidgetInstance, WidgetManifest, WidgetVersion } from '../../../common/types/widget';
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
} from '../../../common/types/widgetSummary';
import type { WidgetDAO } from '../../dao/WidgetDAO';
import type { DesktopWindow } from '../../shell';

type Promised<Value> = Value | Promise<Value>;

/** What pages need of the widgets. Errors carry a code. */
export interface WidgetServices {
  widgetService?: WidgetContract;
  desktopWidgets?: DesktopCardsContract;
}

/** Finds the document of a store entry. */
export type PathResolver = (entry: RegistryEntry) => string;

export interface WidgetContract {
  readonly dao: Pick<WidgetDAO, 'listInstances' | 'listCollections' | 'listRecords'>;

  listWidgets(): Promised<readonly ListedWidget[]>;
  getWidget(id: string, options: { readonly withCode: true }): Promised<WidgetWithCode>;
  setPinned(id: string, pinned: boolean): Promised<true>;
  deleteWidget(id: string): Promised<true>;
  listVersions(id: string): Promised<readonly WidgetVersion[]>;
  rollback(id: string, version: number): Promised<WidgetCodeChange>;
  approve(id: string): Promised<true>;
  approveNetwork(id: string): Promised<true>;
  declineNetwork(id: string): Promised<true>;
  getAiUsage(id: string): Promised<WidgetUsage>;
  createWidget(widget: {
    readonly code: string;
    readonly source: 'import';
    readonly trusted: false;
    readonly versionNote: string;
  }): Promised<WidgetCreation>;
  /** Answers what the document says about itself. Throws when it can't be a widget. */
  validateCode(code: string): Pick<WidgetManifest, 'sizes'>;
  /** What the document says about itself, with defaults for the rest. Never throws. */
  parseManifest(code: string): { readonly manifest: Pick<WidgetManifest, 'name' | 'sizes'> };
  /** Each search must match once. Throws with a text for the model. */
  applyPatches(
    code: string,
    patches: readonly { readonly search: string; readonly replace: string }[],
  ): string;

  /** Oldest first. */
  listInstances(
    widgetId: string,
    options: { readonly deleted?: boolean },
  ): Promised<readonly InstanceSummary[]>;
  listAllInstances(): Promised<readonly InstanceChoice[]>;
  listOrphanedInstances(): Promised<readonly WidgetInstance[]>;
  getInstance(id: string): Promised<{ readonly instance: InstanceSummary; readonly widget: WidgetSummary }>;
  createInstance(widgetId: string, name?: string): Promised<WidgetInstance>;
  renameInstance(id: string, name: string): Promised<WidgetInstance>;
  deleteInstance(id: string): Promised<true>;
  restoreInstance(id: string): Promised<true>;
  /** Answers how many of the records were stored. */
  addRecordsFromAI(instanceId: string, collection: string, records: readonly unknown[]): Promised<number>;
  handleRpc(
    ref: string,
    method: string,
    params: Readonly<Record<string, unknown>>,
    context: { readonly placement?: WidgetSurface },
  ): Promised<unknown>;

  /** Answers the draft's id. */
  createDraft(
    code: string,
    options: { readonly widgetId?: string; readonly cloneDataFrom?: string },
  ): Promised<string>;
  getDraft(id: string): { readonly code: string } | null;
  saveDraft(
    id: string,
    options: { readonly instanceName?: string; readonly versionNote?: string },
  ): Promised<WidgetCodeChange | WidgetCreation>;
  discardDraft(id: string): Promised<boolean>;

  listStoreWidgets(
    entries: readonly RegistryEntry[],
    resolvePath: PathResolver,
  ): Promised<readonly StoreWidgetEntry[]>;
  installFromStore(entry: RegistryEntry, resolvePath: PathResolver): Promised<WidgetCreation>;
  createStorePreview(entry: RegistryEntry, resolvePath: PathResolver): Promised<string>;
}

export interface DesktopCardsContract {
  pin(target: DesktopCardTarget, options: { readonly size?: DesktopCardSize }): Promised<DesktopPinAnswer>;
  unpin(key: string): Promised<true>;
  setSize(key: string, size: DesktopCardSize): Promised<DesktopCard | null>;
  setLayer(key: string, layer: DesktopCardLayer): Promised<DesktopCard | null>;
  list(): Promised<readonly DesktopCard[]>;
  getRestoreOnLaunch(): Promised<boolean>;
  setRestoreOnLaunch(enabled: boolean): Promised<boolean>;
  getAppearance(): Promised<DesktopCardAppearance>;
  setAppearance(changes: Partial<DesktopCardSettings>): Promised<DesktopCardAppearance>;
  /** Whether there was anything to do. */
  setMouseCapture(window: DesktopWindow, capture: boolean): boolean;
  restoreAll(): Promise<number>;
  /** From now on a card whose window closes stays pinned, and none is put back. */
  markQuitting(): void;
  cancelQuitting(): void;
}
