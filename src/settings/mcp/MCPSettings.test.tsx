/*
 * Tests the MCP tab against a fake core: a failing installation, the two configurations to copy,
 * and the removal. Each test opens the tab with the server installed or not, clicks by visible
 * text, and then checks the screen or what the core was asked.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { ClipperStatus } from '../../../common/types/plugins/ingress';
import type { ResultEnvelope } from '../../../common/types/result';
import { startFakeCore } from '../../api/fakeCore';
import { renderTab } from '../shared/renderTab';
import { MCPSettings } from './MCPSettings';

const LISTENING: ClipperStatus = {
  running: true,
  port: 47833,
  pairing: null,
  clients: [],
  extensionDir: '',
  pluginEnabled: true,
  settings: { defaultTags: [], aiSummary: false, aiTags: false, createTodo: false },
};

/**
 * The async act lets answers that are already settled reach the screen before the test goes on.
 */
const click = (text: string) => act(async () => fireEvent.click(screen.getByText(text)));

async function open(isInstalled: boolean) {
  // Does nothing until the install request replaces it, so a test must start the installation
  // before making it fail.
  let endInstall = (_answer: ResultEnvelope<{ readonly message: string }>) => {};
  const core = startFakeCore({
    'setting:get-all': () => ({ success: true, data: { mcpEnabled: true } }),
    'setting:set': () => ({ success: true }),
    'system:get-platform': () => 'win32',
    'system:get-abilities': () => ({
      frameless: true,
      opacity: true,
      clickThrough: true,
      contentProtection: false,
    }),
    'system:write-text': () => true,
    'mcp:isInstalled': () => ({ success: true, data: isInstalled }),
    'mcp:getPackageInfo': () => ({
      success: true,
      data: { size: 42 * 2 ** 20, command: 'node.exe', launcher: 'start.js' },
    }),
    'mcp:getInstallInfo': () => ({
      success: true,
      data: { installed: true, version: '1', size: 5, path: 'C:\\mcp' },
    }),
    'mcp:install': () =>
      new Promise((resolve) => {
        // The answer is held back so that progress can be pushed while the installation is still
        // running.
        endInstall = resolve;
      }),
    'mcp:uninstall': () => ({ success: true }),
    'clipper:status': () => ({ success: true, data: LISTENING }),
    'clipper:issue-token': () => ({ success: true, data: { token: 'abc', clientId: '1', port: 47833 } }),
  });
  await renderTab(<MCPSettings />);
  return { core, failInstall: (error: string) => act(async () => endInstall({ success: false, error })) };
}

it('follows an installation and tells why it failed', async () => {
  const { core, failInstall } = await open(false);
  // The size comes from the package info: 42 * 2 ** 20 bytes are shown as 42MB.
  await click('下载并安装 (~42MB)');
  await click('立即下载');
  act(() => core.push('mcp:install-progress', { status: 'extracting', percent: 90 }));
  screen.getByText('正在解压...');
  await failInstall('disk full');
  // The message has a blank line before its last sentence; the text query folds white space into
  // one space.
  screen.getByText('安装失败: disk full 请检查网络连接或稍后重试。');
  expect(screen.queryByText('正在解压...')).toBeNull();
});

// The names differ in case alone, which makes them two separate keys in JSON, so both entries can
// stand in one client's configuration.
it('copies two configurations under two names', async () => {
  const { core } = await open(true);
  screen.getByText(/http:\/\/127\.0\.0\.1:47833\/mcp/);
  await click('复制配置');
  await click('生成访问令牌');
  // The query fails on more than one match, so at this point a single button bears the text, and
  // it copies the configuration with the token.
  await click('复制配置');
  expect(core.asked('system:write-text').map(([text]) => JSON.parse(String(text)).mcpServers)).toEqual([
    { Zezar: { command: 'node.exe', args: ['C:\\mcp\\start.js'] } },
    { zezar: { type: 'http', url: 'http://127.0.0.1:47833/mcp', headers: { Authorization: 'Bearer abc' } } },
  ]);
});

it('switches the server off with its removal', async () => {
  const { core } = await open(true);
  await click('卸载');
  await act(async () => fireEvent.click(screen.getByRole('button', { name: '确认卸载' })));
  screen.getByText('未安装');
  // One write is expected, since the setting was loaded as on and the removal succeeded.
  expect(core.asked('setting:set')).toEqual([['mcpEnabled', false]]);
});
