/*
 * Checks the MCP installation channels against an in-memory installer that emits the same kinds of
 * events as a download. A request goes in through `ask`, the handler calls the installer, and the
 * test compares the answer and the progress pushed to the windows. The installer's `installed`
 * flag and `fault` are the state by which a test chooses the outcome. A second group registers the
 * channels with no installer at all.
 */
import { EventEmitter } from 'node:events';
import { describe, expect, it } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure, success } from '../../../common/testAnswers';
import type { McpInstallEvents } from '../../services/mcp/install/events';
import { useTestPages } from '../testPages';
import { setupMCPHandlers } from './mcpHandlers';

const LAUNCHER = '/data/mcp-server/mcp-server-launcher';

class Installer extends EventEmitter<McpInstallEvents> {
  installed = false;
  /**
   * While set, `download` throws this after its retry event, so a failed installation has still
   * reported something.
   */
  fault?: Error;

  isInstalled(): boolean {
    return this.installed;
  }

  async getInstallInfo() {
    return this.installed
      ? ({ installed: true, version: '2.3.1', size: 5, path: '/data/mcp-server' } as const)
      : ({ installed: false, version: null, size: null, path: null } as const);
  }

  async getPackageInfo() {
    return { size: 5, command: 'node', launcher: 'mcp-server-launcher' };
  }

  getLauncherPath(): string {
    return LAUNCHER;
  }

  /**
   * Emits one event of each kind in the order retry, progress, extraction. The emitter calls its
   * listeners synchronously, so the reports are sent before the promise settles.
   */
  async download() {
    this.emit('download-retry', { attempt: 1, maxRetries: 3, error: 'timeout' });
    if (this.fault) throw this.fault;
    this.emit('download-progress', { status: 'downloading', percent: 50, downloaded: 5, total: 10 });
    this.emit('extract-start');
    this.installed = true;
    return { success: true } as const;
  }

  async uninstall() {
    this.installed = false;
    return { success: true } as const;
  }
}

describe('the installer', () => {
  let installer: Installer;
  // The callback reads `pages`, so it has to run after `useTestPages` has returned. It makes a new
  // installer, which starts out as not installed.
  const pages = useTestPages(() => {
    installer = new Installer();
    setupMCPHandlers(installer, pages.windows[0]);
  });
  const { ask } = pages;

  // Each row holds the channel, the answer before an installation and the answer after it.
  // Uninstalling succeeds in both states, while installing twice and asking for the path too early
  // are failures.
  it.each<[RequestChannel, unknown, unknown]>([
    ['mcp:isInstalled', success(false), success(true)],
    [
      'mcp:getInstallInfo',
      success({ installed: false, version: null, size: null, path: null }),
      success({ installed: true, version: '2.3.1', size: 5, path: '/data/mcp-server' }),
    ],
    ['mcp:install', success({ message: 'MCP Server 安装成功' }), failure('MCP Server 已安装')],
    ['mcp:uninstall', success({ message: 'MCP Server 已卸载' }), success({ message: 'MCP Server 已卸载' })],
    ['mcp:getConfigPath', failure('MCP Server 未安装'), success({ launcherPath: LAUNCHER })],
  ])('answers %s before and after an installation', async (channel, before, after) => {
    expect(await ask(channel)).toEqual(before);
    // Set by hand because just one of the channels installs anything, and `mcp:uninstall` has
    // cleared the flag again.
    installer.installed = true;
    expect(await ask(channel)).toEqual(after);
  });

  it('tells the main window about each installation once, whoever asked', async () => {
    installer.fault = new Error('下载失败: HTTP 404');
    expect(await ask('mcp:install')).toEqual(failure('下载失败: HTTP 404'));
    expect(console.error).toHaveBeenCalledWith('[MCP Install] 安装失败:', installer.fault);
    // The event carries no percentage, so the handler is expected to fill in 0.
    const retrying = { status: 'retrying', percent: 0, attempt: 1, maxRetries: 3, error: 'timeout' };
    expect(pages.pushed('mcp:install-progress')).toEqual([[0, retrying]]);

    installer.fault = undefined;
    // The request comes from another window, yet the reports must still go to window 0, the one
    // given at registration.
    await pages.askFromOther('mcp:install');
    // The first entry belongs to the failed attempt and is cut off. Had that attempt left its
    // listeners behind, `retrying` would appear twice here.
    expect(pages.pushed('mcp:install-progress').slice(1)).toEqual([
      [0, retrying],
      [0, { status: 'downloading', percent: 50, downloaded: 5, total: 10 }],
      [0, { status: 'extracting', percent: 90 }],
    ]);
  });
});

describe('without an installer', () => {
  const { ask } = useTestPages(() => setupMCPHandlers(undefined, { send: () => {} }));

  it.each<[RequestChannel]>([
    ['mcp:isInstalled'],
    ['mcp:getInstallInfo'],
    ['mcp:install'],
    ['mcp:uninstall'],
    ['mcp:getConfigPath'],
  ])('%s answers a failure', async (channel) => {
    expect(await ask(channel)).toEqual(failure('服务尚未初始化，请稍后重试'));
  });
});
