/*
 * Maps each install and uninstall event to the tuple of arguments it carries.
 */
import type { McpInstallProgress } from '../../../../common/types/ai/mcp';

/**
 * Picks the union's member by its status, so a field changed there changes in the events too.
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
