import { ask, listener, request, send } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';
import type {
  CardTarget,
  DesktopCard,
  DesktopCardAppearance,
  DesktopCardLayer,
  DesktopCardSettings,
  DesktopCardSize,
  DesktopCardTarget,
  DesktopPinAnswer,
  DesktopPointer,
} from '../types/widgets/desktopCard';
import type { WidgetInstance, WidgetVersion } from '../types/widgets/widget';
import type { WidgetDataChange, WidgetEvent, WidgetListChange } from '../types/widgets/widgetEvent';
import type {
  CollectionOverview,
  DraftAnswer,
  DraftRequest,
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
} from '../types/widgets/widgetSummary';

/** Widgets, their instances and the cards on the desktop. Every failure carries a code. */
export const widgetsMembers = {
  list: ask('widget:list')<() => ResultEnvelope<readonly ListedWidget[]>>(),
  get: ask('widget:get')<(id: string) => ResultEnvelope<WidgetWithCode>>(),
  setPinned: request('widget:set-pinned')<(id: string, pinned: boolean) => ResultEnvelope<true>>(),
  /** Its instances go with it and can be restored for 30 days. */
  delete: request('widget:delete')<(id: string) => ResultEnvelope<true>>(),
  versions: ask('widget:versions')<(id: string) => ResultEnvelope<readonly WidgetVersion[]>>(),
  /** Makes the old code the newest version. */
  rollback: request('widget:rollback')<(id: string, version: number) => ResultEnvelope<WidgetCodeChange>>(),
  approve: request('widget:approve')<(id: string) => ResultEnvelope<true>>(),
  approveNetwork: request('widget:approve-network')<(id: string) => ResultEnvelope<true>>(),
  declineNetwork: request('widget:decline-network')<(id: string) => ResultEnvelope<true>>(),
  aiUsage: ask('widget:ai-usage')<(id: string) => ResultEnvelope<WidgetUsage>>(),
  instances:
    ask('widget:instances')<
      (
        widgetId: string,
        options?: { readonly deleted?: boolean },
      ) => ResultEnvelope<readonly InstanceSummary[]>
    >(),
  allInstances: ask('widget:all-instances')<() => ResultEnvelope<readonly InstanceChoice[]>>(),
  /** Those of deleted widgets, as long as they can be restored. */
  orphanedInstances: ask('widget:orphaned-instances')<() => ResultEnvelope<readonly WidgetInstance[]>>(),
  /** Finds deleted instances as well. */
  getInstance:
    ask('widget:instance-get')<
      (id: string) => ResultEnvelope<{ readonly instance: InstanceSummary; readonly widget: WidgetSummary }>
    >(),
  createInstance:
    request('widget:instance-create')<(widgetId: string, name?: string) => ResultEnvelope<WidgetInstance>>(),
  renameInstance:
    request('widget:instance-rename')<(id: string, name: string) => ResultEnvelope<WidgetInstance>>(),
  deleteInstance: request('widget:instance-delete')<(id: string) => ResultEnvelope<true>>(),
  /** Brings a deleted widget back with it. */
  restoreInstance: request('widget:instance-restore')<(id: string) => ResultEnvelope<true>>(),
  dataOverview:
    ask('widget:data-overview')<(instanceId: string) => ResultEnvelope<readonly CollectionOverview[]>>(),
  /** A call of a running widget. The page names the instance or draft that it shows; a widget never does. */
  rpc: ask('widget:rpc')<
    (
      ref: string,
      method: string,
      params?: Readonly<Record<string, unknown>>,
      context?: { readonly placement?: WidgetSurface },
    ) => ResultEnvelope<unknown>
  >(),
  saveDraft:
    request('widget:save-draft')<
      (
        draftId: string,
        options?: { readonly instanceName?: string; readonly versionNote?: string },
      ) => ResultEnvelope<WidgetCodeChange | WidgetCreation>
    >(),
  /** False for an id that is not a draft's. */
  discardDraft: request('widget:draft-discard')<(id: string) => ResultEnvelope<boolean>>(),
  ensureDraft: request('widget:draft-ensure')<(draft: DraftRequest) => ResultEnvelope<DraftAnswer>>(),
  pinToDesktop:
    request('widget:desktop-pin')<
      (
        target: DesktopCardTarget,
        options?: { readonly size?: DesktopCardSize },
      ) => ResultEnvelope<DesktopPinAnswer>
    >(),
  unpinFromDesktop: request('widget:desktop-unpin')<(key: string) => ResultEnvelope<true>>(),
  /** Null for a key that names no card. Home cards have one size and stay as they are. */
  setDesktopSize:
    request('widget:desktop-set-size')<
      (key: string, size: DesktopCardSize) => ResultEnvelope<DesktopCard | null>
    >(),
  setDesktopLayer:
    request('widget:desktop-set-layer')<
      (key: string, layer: DesktopCardLayer) => ResultEnvelope<DesktopCard | null>
    >(),
  /** Brings the main window forward and lets it open the target. */
  openInMain: ask('app:open-view')<(target: CardTarget) => ResultEnvelope>(),
  listDesktop: ask('widget:desktop-list')<() => ResultEnvelope<readonly DesktopCard[]>>(),
  /** Whether the cards come back when the program starts. */
  getDesktopRestore: ask('widget:desktop-restore-get')<() => ResultEnvelope<boolean>>(),
  setDesktopRestore: request('widget:desktop-restore-set')<(enabled: boolean) => ResultEnvelope<boolean>>(),
  getDesktopAppearance: ask('widget:desktop-appearance-get')<() => ResultEnvelope<DesktopCardAppearance>>(),
  setDesktopAppearance: request('widget:desktop-appearance-set')<
    (changes: Partial<DesktopCardSettings>) => ResultEnvelope<DesktopCardAppearance>
  >(),
  /** Null when the user cancels the dialog, as for `exportFile`. */
  importFile: request('widget:import-file')<() => ResultEnvelope<WidgetCreation | null>>(),
  /** Answers the path of the file. */
  exportFile: ask('widget:export-file')<(id: string) => ResultEnvelope<string | null>>(),
  storeList: ask('widget:store-list')<() => ResultEnvelope<readonly StoreWidgetEntry[]>>(),
  storeInstall: request('widget:store-install')<(storeId: string) => ResultEnvelope<WidgetCreation>>(),
  /** Answers the id of a draft to try the widget with. */
  storePreview: ask('widget:store-preview')<(storeId: string) => ResultEnvelope<string>>(),
  /** True while the pointer is on a spot of a desktop card that takes clicks. */
  setDesktopMouseCapture: send('widget:desktop-mouse-capture')<boolean>(),
  onOpenView: listener('app:open-view')<CardTarget>(),
  onDesktopAppearance: listener('widget:desktop-appearance')<DesktopCardAppearance>(),
  onDesktopPointer: listener('widget:desktop-pointer')<DesktopPointer>(),
  onDataChanged: listener('widget:data-changed')<WidgetDataChange>(),
  onEvent: listener('widget:event')<WidgetEvent>(),
  onOpenInstance: listener('widget:open-instance')<{
    readonly widgetId: string;
    readonly instanceId: string;
  }>(),
  onListChanged: listener('widget:list-changed')<WidgetListChange>(),
} as const;
