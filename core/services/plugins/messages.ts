import type { PermissionMap, PluginCommand, PluginManifest } from '../../../common/types/plugins/plugin';

/** What a plugin's thread is given when it is created. */
export interface WorkerStart {
  readonly pluginId: string;
  readonly pluginPath: string;
  readonly manifest: PluginManifest;
  /** For the plugin's information only: each request is tested against the permissions of that moment. */
  readonly permissions: PermissionMap;
  readonly storagePath: string;
  /** For each request and for the first run of the script, in milliseconds. */
  readonly timeout: number;
}

export type LogLevel = 'debug' | 'info' | 'warn' | 'error';

export type RegisteredCommand = Omit<PluginCommand, 'shortcutBinding'>;

export type Answer = { readonly requestId: string } & (
  | { readonly success: true; readonly result: unknown }
  | { readonly success: false; readonly error: string }
);

export interface PluginRequest {
  readonly scope: string;
  readonly action: string;
  readonly payload?: unknown;
}

export interface CommandCall {
  readonly requestId: string;
  readonly commandId: string;
  readonly payload: unknown;
}

export type WorkerMessage =
  | { readonly type: 'activating' }
  | { readonly type: 'ready' }
  | { readonly type: 'log'; readonly level: LogLevel; readonly args: readonly string[] }
  | { readonly type: 'register-command'; readonly command: RegisteredCommand }
  | { readonly type: 'unregister-command'; readonly commandId: string }
  | ({ readonly type: 'invoke-command-result' } & Answer)
  | ({ readonly type: 'rpc'; readonly requestId: string } & PluginRequest)
  | { readonly type: 'fatal'; readonly error: string };

export type HostMessage =
  | ({ readonly type: 'rpc-response' } & Answer)
  | ({ readonly type: 'invoke-command' } & CommandCall)
  | { readonly type: 'shutdown' };
