/*
 * Describes an installer that can be asked for its state, told to download or uninstall, and
 * listened to while it works. Progress comes through the events, whose payloads are mostly derived
 * from McpInstallProgress.
 */
import type { McpInstallInfo, McpInstallProgress, McpPackageInfo } from '../../../common/types/mcp';
import type { Events } from '../../shell';

/** What pages need of the installer of the stand-alone MCP server. */
export interface McpInstallServices {
  mcpDownloader?: McpInstallContract;
}

export interface McpInstallContract extends Events<McpInstallEvents> {
  isInstalled(): boolean;
  /**
   * May answer directly or with a promise, so callers should await it.
   */
  getInstallInfo(): McpInstallInfo | Promise<McpInstallInfo>;
  getPackageInfo(): Promise<McpPackageInfo>;
  getLauncherPath(): string;
  /** Downloads and installs. */
  download(): Promise<unknown>;
  uninstall(): Promise<unknown>;
}

/**
 * Picks the member of the union with the given status. The retry event drops its status and makes
 * percent optional.
 */
type Progress<Status extends McpInstallProgress['status']> = Extract<
  McpInstallProgress,
  { readonly status: Status }
>;

export interface McpInstallEvents {
  'download-start': [];
  'download-progress': [progress: Progress<'downloading'>];
  'download-retry': [retry: Omit<Progress<'retrying'>, 'status' | 'percent'> & { readonly percent?: number }];
  'download-complete': [];
  'extract-start': [];
  'extract-complete': [];
  'install-complete': [];
  'install-error': [error: unknown];
  'uninstall-complete': [];
  'uninstall-error': [error: unknown];
}
