import type {
  WidgetInstance,
  WidgetItem,
  WidgetManifest,
  WidgetPermission,
  WidgetRecord,
  WidgetSize,
} from './widget';

/** A widget as pages see it. */
export interface WidgetSummary extends Omit<WidgetItem, 'code'> {
  readonly manifest: WidgetManifest;
  /** Why the manifest could not be read; `manifest` then holds the defaults. */
  readonly manifestError: string | null;
  /** An outside widget gets its permissions only once the user has approved it. */
  readonly pendingApproval: boolean;
  readonly network: WidgetNetworkStatus;
}

export interface WidgetNetworkStatus {
  readonly hosts: readonly string[];
  /** The hosts that the user has not allowed yet. */
  readonly pending: readonly string[];
  /** The user refused exactly these pending hosts. */
  readonly declined: boolean;
}

export interface WidgetWithCode extends WidgetSummary {
  readonly code: string;
}

export interface ListedWidget extends WidgetSummary {
  readonly instanceCount: number;
}

export interface InstanceSummary extends WidgetInstance {
  readonly recordCount: number;
  /** The notes that show this instance, latest change first. */
  readonly notes: readonly { readonly id: number; readonly syncId: string; readonly title: string }[];
}

/** An instance to choose from, with what is needed to show and place it. */
export interface InstanceChoice extends WidgetInstance {
  readonly widgetName: string;
  readonly widgetIcon: string;
  readonly sizes: readonly WidgetSize[];
}

/** A widget that has just been made, with its first instance. */
export interface WidgetCreation {
  readonly widget: WidgetSummary;
  readonly instance: WidgetInstance;
}

/** New code for a widget; `previousVersion` is the one to return to. */
export interface WidgetCodeChange {
  readonly widget: WidgetSummary;
  readonly version: number;
  readonly previousVersion: number;
}

export interface CollectionOverview {
  readonly collection: string;
  readonly count: number;
  /** The first records; long collections have more. */
  readonly records: readonly WidgetRecord[];
}

/** The calls that a running widget made today, out of those it may make. */
export interface WidgetUsage {
  readonly used: number;
  readonly limit: number;
}

/** Where a widget is shown. Each place keeps its own interface state. */
export type WidgetSurface = 'note' | 'page' | 'dashboard' | 'window' | 'preview' | 'probe';

/** Code that the user confirms: its draft may be gone by then, so the code comes along. */
export interface DraftRequest {
  readonly draftId?: string | null;
  readonly code: string;
  /** The widget that the code changes; none for a new one. */
  readonly widgetId?: string | null;
  /** The instance whose data the preview shows. */
  readonly instanceId?: string | null;
}

export interface DraftAnswer {
  readonly draftId: string;
  /** The draft still existed with the same code, so its preview check still holds. */
  readonly reused: boolean;
  readonly sizes: readonly WidgetSize[];
}

/** An entry of the widget store. */
export interface StoreWidgetEntry {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly help: string;
  readonly icon: string;
  readonly version: string;
  readonly author: { readonly name: string } | null;
  readonly categories: readonly string[];
  readonly tags: readonly string[];
  readonly permissions: readonly WidgetPermission[];
  readonly sizes: readonly WidgetSize[];
  readonly installed: boolean;
  /** The user's widget that was made from this entry. */
  readonly widgetId: string | null;
}
