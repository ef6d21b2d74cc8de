/**
 * How a widget can be laid out: "compact" is a card on the home page, "medium" a block in a note or on the desktop,
 * "full" a page of its own.
 */
export const widgetSizes = ['compact', 'medium', 'full'] as const;
export type WidgetSize = (typeof widgetSizes)[number];

/** Libraries that the runtime puts into a widget's document when its manifest lists them. */
export const widgetLibraries = ['preact', 'dayjs', 'marked', 'ts-fsrs', 'sortablejs', 'chart.js'] as const;
export type WidgetLibrary = (typeof widgetLibraries)[number];

export const widgetPermissions = [
  'notes:read',
  'notes:write',
  'todos:read',
  'todos:write',
  'ai:complete',
  'net:fetch',
  'notify',
  'files',
  'clipboard:write',
] as const;
export type WidgetPermission = (typeof widgetPermissions)[number];

/** What a widget says about itself, read from the JSON block in its document; every field is filled in. */
export interface WidgetManifest {
  readonly name: string;
  /** One sentence. */
  readonly description: string;
  /** How to use it, in Markdown. */
  readonly help: string;
  /** The name of an icon of the interface; it may name none. */
  readonly icon: string;
  readonly sdkVersion: number;
  readonly sizes: readonly WidgetSize[];
  readonly libs: readonly WidgetLibrary[];
  /** The widget's own description of its collections and fields. Nothing checks it. */
  readonly data: Readonly<Record<string, unknown>>;
  /** Collections of other widgets that it reads, each as `<widget id>.<collection>`. */
  readonly imports: readonly string[];
  readonly permissions: readonly WidgetPermission[];
  /** Host names that it wants to reach; `*.` in front takes in the subdomains. */
  readonly network: readonly string[];
}

/** Written by the assistant, read from a file, or added from the widget store. */
export type WidgetSource = 'ai' | 'import' | 'store';

/** A small application in one HTML document. Its data belongs to its instances. Times are milliseconds. */
export interface WidgetItem {
  readonly id: string;
  readonly name: string;
  /** The HTML document, manifest included. */
  readonly code: string;
  readonly source: WidgetSource;
  /** The entry of the widget store it came from. */
  readonly storeId: string | null;
  /** Listed in the main window's side bar. */
  readonly pinned: boolean;
  readonly createdAt: number;
  readonly updatedAt: number;
  readonly isDeleted: boolean;
  readonly deletedAt: number | null;
}

/** One use of a widget, with data of its own. Notes, home cards and desktop cards refer to instances. */
export interface WidgetInstance {
  readonly id: string;
  readonly widgetId: string;
  readonly name: string;
  readonly createdAt: number;
  readonly updatedAt: number;
  readonly isDeleted: boolean;
  readonly deletedAt: number | null;
}

/** An entry of an instance's data. The widget's own fields never begin with an underscore. */
export interface WidgetRecord {
  readonly _id: string;
  readonly _collection: string;
  /** Records are listed by this text first, then by creation. */
  readonly _sortKey: string;
  readonly _createdAt: number;
  readonly _updatedAt: number;
  readonly [field: string]: unknown;
}

/** An earlier state of a widget's code, as versions are listed. */
export interface WidgetVersion {
  /** Counts from 1 for each widget. */
  readonly version: number;
  readonly note: string;
  readonly created_at: number;
  /** The length of the code in characters. */
  readonly size: number;
}

/** Something that went wrong when a draft was run. */
export interface WidgetProblem {
  readonly message: string;
  readonly stack?: string;
  /** It forbids publishing outright. */
  readonly fatal?: boolean;
}
