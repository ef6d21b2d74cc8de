export const pluginPermissions = [
  'notes:read',
  'notes:read:full',
  'notes:write',
  'todos:read',
  'todos:read:full',
  'todos:write',
  'tags:read',
  'tags:write',
  'ui:open-note',
  'ui:open-window',
  'ui:theme',
  'notifications:show',
  'settings:read',
  'storage:read',
  'storage:write',
  'mem0:read',
  'mem0:write',
  'network:request',
  'filesystem:read',
  'filesystem:write',
  'ingress:receive',
  'clipboard:read',
  'clipboard:write',
  'search:advanced',
  'attachments:read',
  'attachments:write',
  'events:subscribe',
  'scheduler:create',
  'analytics:read',
  'markdown:extend',
  'ai:inference',
  'stt:transcribe',
] as const;
export type PluginPermission = (typeof pluginPermissions)[number];

/** Every permission, granted or not. */
export type PermissionMap = Readonly<Record<PluginPermission, boolean>>;

/** A plugin's `manifest.json` as its author wrote it, once the four required fields are known to be there. */
export interface PluginManifestFile {
  readonly id: string;
  readonly name: string;
  readonly version: string;
  /** The script to run; like all paths here it starts at the plugin's folder. */
  readonly entry: string;
  readonly permissions?: RequestedPermissions;
  readonly runtime?: PluginRuntime;
  readonly icon?: string;
  readonly capabilities?: PluginCapabilities;
  readonly commands?: readonly DeclaredCommand[];
  readonly description?: string;
  readonly shortDescription?: string;
  readonly author?: PluginAuthor;
  readonly license?: string;
  readonly homepage?: string;
  readonly repository?: string;
  readonly categories?: string | readonly string[];
  readonly tags?: readonly string[];
  /** For information: no plugin is refused because of it. */
  readonly minAppVersion?: string;
  readonly framework?: string;
  readonly builtin?: boolean;
}

/** The manifest that the program works with. */
export interface PluginManifest extends PluginManifestFile {
  readonly permissions: PermissionMap;
  readonly runtime: PluginRuntime;
}

export type RequestedPermissions = readonly string[] | Readonly<Record<string, boolean>>;

interface PluginRuntime {
  readonly type?: string;
  /** How long the plugin's requests and the first run of its script may take, in milliseconds. */
  readonly timeout?: number;
}

export interface PluginAuthor {
  readonly name: string;
}

interface PluginCapabilities {
  /** Messages from other programs that the plugin takes in, each with the command that handles it. */
  readonly ingress?: readonly { readonly kind: string; readonly command: string }[];
  readonly views?: readonly DeclaredView[];
}

/** A screen of the main window that a plugin brings along. */
export interface DeclaredView {
  readonly id: string;
  readonly viewModule: string;
  readonly title?: string;
  readonly tooltip?: string;
  readonly icon?: string;
  /** Where it is offered; "main:view" unless it says otherwise. */
  readonly surface?: string;
  readonly navId?: string;
}

/** A command that pages offer whether or not the plugin has registered it yet. */
export interface DeclaredCommand {
  readonly id: string;
  readonly title?: string;
  readonly icon?: string;
  readonly description?: string;
  /** Places that offer it, for example "toolbar:notes". */
  readonly surfaces?: readonly string[];
}

/** A command that a running plugin has registered. */
export interface PluginCommand {
  readonly id: string;
  readonly title: string;
  readonly description: string;
  readonly group: string | null;
  readonly icon: string | null;
  /** Can be run, but stands in no list. */
  readonly hidden: boolean;
  readonly surfaces: readonly string[];
  /** The key that the plugin suggests. */
  readonly shortcut?: string | PluginShortcut | null;
  /** The key that the user has for it. */
  readonly shortcutBinding: PluginShortcutBinding | null;
}

export interface PluginShortcut {
  readonly default?: string;
  readonly key?: string;
  readonly current?: string;
}

export interface PluginShortcutBinding {
  readonly pluginId: string;
  readonly commandId: string;
  readonly pluginName: string;
  readonly title: string;
  readonly description: string;
  readonly defaultKey: string;
  /** "" when the command has no key. */
  readonly currentKey: string;
  readonly enabled: boolean;
}

/** An installed plugin at one moment. */
export interface PluginSnapshot {
  readonly id: string;
  readonly manifest: PluginManifest;
  /** What the user wants; whether it runs is told by `runtimeStatus`. */
  readonly enabled: boolean;
  readonly installedVersion: string | null;
  /** ISO time. */
  readonly installedAt: string | null;
  readonly lastError: string | null;
  readonly runtimeStatus: 'stopped' | 'starting' | 'ready' | 'error';
  readonly commands: readonly PluginCommand[];
  readonly permissions: PermissionMap;
}

export interface PluginSnapshotWithIcon extends PluginSnapshot {
  /** A data URL. */
  readonly icon: string | null;
}
