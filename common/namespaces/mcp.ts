import { ask, listener } from '../bridgeMembers';
import type { McpInstallInfo, McpInstallProgress, McpPackageInfo } from '../types/ai/mcp';
import type { ResultEnvelope } from '../types/result';

/** Installing the stand-alone MCP server, which other AI programs start. */
export const mcpMembers = {
  checkInstalled: ask('mcp:isInstalled')<() => ResultEnvelope<boolean>>(),
  getInstallInfo: ask('mcp:getInstallInfo')<() => ResultEnvelope<McpInstallInfo>>(),
  getPackageInfo: ask('mcp:getPackageInfo')<() => ResultEnvelope<McpPackageInfo>>(),
  install: ask('mcp:install')<() => ResultEnvelope<{ readonly message: string }>>(),
  uninstall: ask('mcp:uninstall')<() => ResultEnvelope<{ readonly message: string }>>(),
  /** The path that the user enters in another program. */
  getConfigPath: ask('mcp:getConfigPath')<() => ResultEnvelope<{ readonly launcherPath: string }>>(),
  onProgress: listener('mcp:install-progress')<McpInstallProgress>(),
} as const;
