/*
 * Registers the channels that install, remove and describe the MCP server, and relays the
 * installer's events to the main window during an installation. Handlers run inside `attempt` or
 * `attemptData`, which turn a throw into a failure answer; `attemptData` also wraps a plain result
 * as `data`. Progress goes to the window given at registration, not to the page that asked.
 */
import type { McpInstallProgress } from '../../../common/types/ai/mcp';
import { attempt, attemptData } from '../../services/attempt';
import type { McpInstallEvents } from '../../services/mcp/install/events';
import type { MCPDownloader } from '../../services/mcp/MCPDownloader';
import type { Events } from '../../shell';
import { type DesktopWindow, getShell } from '../../shell';
import { requireService } from '../failures';

/**
 * Names just the members used below, so that a small emitter can take the downloader's place.
 */
type Installer = Events<McpInstallEvents> &
  Pick<
    MCPDownloader,
    'isInstalled' | 'getInstallInfo' | 'getPackageInfo' | 'getLauncherPath' | 'download' | 'uninstall'
  >;

type ProgressTarget = Pick<DesktopWindow, 'send'>;

/** Installing the stand-alone MCP server. The main window is told how far it is. */
export function setupMCPHandlers(mcpDownloader: Installer | undefined, mainWindow: ProgressTarget): void {
  const { channels } = getShell();
  // Looked up per request: with no installer, registration still succeeds and the error is raised
  // inside `attempt`, where it becomes an answer.
  const installer = () => requireService(mcpDownloader);

  channels.handle('mcp:isInstalled', () =>
    attemptData('[MCP Install] 检查安装', () => installer().isInstalled()),
  );
  channels.handle('mcp:getInstallInfo', () =>
    attemptData('[MCP Install] 获取安装信息', () => installer().getInstallInfo()),
  );
  channels.handle('mcp:getPackageInfo', () =>
    attemptData('[MCP Install] 获取安装包信息', () => installer().getPackageInfo()),
  );
  channels.handle('mcp:install', () =>
    attempt('[MCP Install] 安装', async () => {
      // Checked before any listener is added, so a refused installation sends no progress.
      if (installer().isInstalled()) return { success: false, error: 'MCP Server 已安装' };
      await install(installer(), mainWindow);
      return { success: true, data: { message: 'MCP Server 安装成功' } };
    }),
  );
  channels.handle('mcp:uninstall', () =>
    attemptData('[MCP Install] 卸载', async () => {
      await installer().uninstall();
      return { message: 'MCP Server 已卸载' };
    }),
  );
  channels.handle('mcp:getConfigPath', () =>
    attempt('[MCP Install] 获取启动路径', () => {
      if (!installer().isInstalled()) return { success: false, error: 'MCP Server 未安装' };
      return { success: true, data: { launcherPath: installer().getLauncherPath() } };
    }),
  );
}

/** Listens for as long as it installs, or the next time would be reported twice. */
async function install(installer: Installer, mainWindow: ProgressTarget): Promise<void> {
  const report = (progress: McpInstallProgress) => mainWindow.send('mcp:install-progress', progress);
  // The spread comes first, so that `status` is fixed and a missing percentage becomes 0: `{
  // attempt: 1, maxRetries: 3, error: 'timeout' }` is sent with `percent: 0`. A percentage that
  // the event does carry is kept.
  const reportRetry = (retry: McpInstallEvents['download-retry'][0]) =>
    report({ ...retry, percent: retry.percent ?? 0, status: 'retrying' });
  // The extraction event brings no figures, so the bar is put at a fixed 90.
  const reportExtraction = () => report({ percent: 90, status: 'extracting' });

  installer.on('download-progress', report);
  installer.on('download-retry', reportRetry);
  installer.on('extract-start', reportExtraction);
  // `off` needs the very functions that were given to `on`, hence the constants above. The
  // `finally` removes them after a failed download too, and the error still reaches the caller.
  try {
    await installer.download();
  } finally {
    installer.off('download-progress', report);
    installer.off('download-retry', reportRetry);
    installer.off('extract-start', reportExtraction);
  }
}
