import { listener, request } from '../bridgeMembers';
import type { McpInstallInfo, McpInstallProgress, McpPackageInfo } from '../types/ai/mcp';
import type { ResultEnvelope } from '../types/result';

/** Installing the stand-alone MCP server, which other AI programs start. */
export const mcpMembers = {
  checkInstalled: request('mcp:isInstalled')<() => ResultEnvelope<boolean>>(),
  getInstallInfo: request('mcp:getInstallInfo')<() => ResultEnvelope<McpInstallInfo>>(),
  getPackageInfo: request('mcp:getPackageInfo')<() => ResultEnvelope<McpPackageInfo>>(),
  install: request('mcp:install')<() => ResultEnvelope<{ readonly message: string }>>(),
  uninstall: request('mcp:uninstall')<() => ResultEnvelope<{ readonly message: string }>>(),
  /** The path that the user enters in another program. */
  getConfigPath: request('mcp:getConfigPath')<() => ResultEnvelope<{ readonly launcherPath: string }>>(),
  onProgress: listener('mcp:install-progress')<McpInstallProgress>(),
} as const;
