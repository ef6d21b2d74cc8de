import type {
  PluginAuthor,
  PluginCommand,
  PluginManifest,
  PluginManifestFile,
  PluginSnapshot,
  PluginSnapshotWithIcon,
  RequestedPermissions,
} from './plugin';

/** An entry of the store's `registry.json`, which lists plugins and widgets alike. */
export interface RegistryEntry {
  readonly id: string;
  /** "widget" for a widget; everything else is a plugin. */
  readonly type?: string;
  readonly name?: string;
  readonly version?: string;
  readonly source?: RegistrySource;
  readonly icon?: string;
  /** False: the plugin stays off after its installation. */
  readonly autoEnable?: boolean;
  /** False: the widget waits for the user's approval. */
  readonly trusted?: boolean;
  readonly description?: string;
  readonly shortDescription?: string;
  readonly author?: PluginAuthor;
  readonly categories?: string | readonly string[];
  readonly tags?: readonly string[];
  readonly permissions?: RequestedPermissions;
  readonly manifest?: PluginManifestFile;
}

/** A plugin's folder or a widget's document; a relative path starts at the program's resources. */
interface RegistrySource {
  readonly type: string;
  readonly path?: string;
}

interface InstallState {
  readonly installed: boolean;
  readonly enabled: boolean;
  readonly installedVersion: string | null;
  /** The store has a newer version than the installed one. */
  readonly hasUpdate: boolean;
  readonly commands: readonly PluginCommand[];
}

/** A plugin that the store offers. Its icon is a data URL when the file could be read. */
export interface AvailablePlugin extends RegistryEntry, InstallState {}

/** A plugin found in a folder on this computer. */
export interface LocalPlugin extends InstallState {
  readonly id: string;
  readonly name: string;
  readonly version: string;
  readonly description: string;
  readonly shortDescription: string;
  readonly author: PluginAuthor;
  readonly license: string;
  readonly homepage: string | null;
  readonly repository: string | null;
  readonly categories: readonly string[];
  readonly tags: readonly string[];
  readonly permissions: readonly string[];
  readonly minAppVersion: string;
  /** A data URL. */
  readonly icon: string | null;
  readonly manifest: PluginManifestFile;
  readonly isLocal: true;
  readonly localPath: string;
  readonly sourceType: LocalPluginSource;
  readonly sourceLabel: 'examples' | 'local' | 'installed';
  readonly source: {
    readonly type: 'directory';
    readonly path: string;
    readonly environment: LocalPluginSource;
  };
}

/** In the source tree, among the program's own files, or among the user's. */
type LocalPluginSource = 'development' | 'bundled' | 'userdata';

export interface CommandOptions {
  /** Without it the id of the command decides how long it may take. */
  readonly timeoutMs?: number;
}

/** A file of a plugin's folder. */
export interface PluginFile {
  readonly content: string;
  /** The address of the folder, ending in "/". */
  readonly baseUrl: string;
}

/** Something happened to a plugin. */
export type StoreEvent = { readonly pluginId: string } & (
  | {
      readonly type: 'installed';
      readonly plugin: PluginSnapshotWithIcon;
      readonly manifest: PluginManifest;
    }
  | { readonly type: 'uninstalled' | 'stopped' }
  | { readonly type: 'enabled' | 'disabled' | 'ready' | 'restarted'; readonly plugin: PluginSnapshot }
  | { readonly type: 'error' | 'restart-failed'; readonly error: string; readonly plugin: PluginSnapshot }
  /** The plugin ended by itself. */
  | { readonly type: 'exit'; readonly code: number }
  | {
      readonly type: 'command-registered';
      readonly command: PluginCommand;
      readonly plugin: PluginSnapshot;
    }
  | { readonly type: 'command-unregistered'; readonly commandId: string; readonly plugin: PluginSnapshot }
  | ThemeStyleEvent
);

/** Style sheets that a plugin lays over the whole interface; the highest priority comes last. */
type ThemeStyleEvent =
  | {
      readonly type: 'plugin:theme-register-style';
      readonly styleId: string;
      readonly css: string;
      readonly priority: number;
    }
  | { readonly type: 'plugin:theme-unregister-style'; readonly styleId: string }
  | {
      readonly type: 'plugin:theme-update-style';
      readonly styleId: string;
      readonly css: string;
      /** Null leaves it as it was. */
      readonly priority: number | null;
    };

export interface OpenNoteRequest {
  readonly pluginId: string;
  /** As the plugin gave it. */
  readonly noteId: number | string;
}

/** A window that shows a page of the plugin's folder. */
export interface PluginWindowRequest {
  readonly pluginId: string;
  /** The path of the page inside the folder. */
  readonly url: string;
  readonly title: string;
  readonly width: number;
  readonly height: number;
  readonly resizable: boolean;
  readonly closable: boolean;
}

export interface PluginNotification {
  readonly pluginId: string;
  /** As the plugin gave it. */
  readonly payload: {
    readonly title?: string;
    readonly body?: string;
    readonly type?: 'info' | 'success' | 'warning' | 'error';
  };
}
