/*
 * Runs the installer against a local HTTP server and a real temporary folder. Before each test the
 * folder is new, `archive` holds the packed FILES and the server answers with it. A test then
 * changes `replies` or `archive`, calls `create`, and checks the events, the error and what is
 * left in the folder.
 */
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type ServerResponse } from 'node:http';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { PassThrough } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { findFreePort } from '../../../tests/support/freePort';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { streamZip } from '../exports/writeZip';
import { ProxyService } from '../network/ProxyService';
import { MCPDownloader } from './MCPDownloader';

type Reply = (response: ServerResponse) => void;

/**
 * The contents are 1, 2 and 19 bytes long, which makes the installed size of 22 expected below.
 */
const FILES = {
  'mcp-server-launcher.js': '1',
  'node_modules/a/index.js': '22',
  'package.json': '{"version":"2.0.0"}',
};

const proxy = new ProxyService({ settings: new SettingDAO(useTestDatabase()), env: {} });
/** One for each request; the last one stays. */
let replies: Reply[] = [];
const feed = createServer((_request, response) =>
  (replies.length > 1 ? replies.shift() : replies[0])?.(response),
);
let address = '';
let folder = '';
let archive: Buffer;

beforeAll(async () => {
  const port = await findFreePort();
  await once(feed.listen(port, '127.0.0.1'), 'listening');
  address = `http://127.0.0.1:${port}/mcp-server.zip`;
});
afterAll(() => feed.close().closeAllConnections());
beforeEach(async () => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-install-'));
  archive = await pack(FILES);
  replies = [whole];
});
afterEach(() => rmSync(folder, { recursive: true }));

async function pack(files: Record<string, string>): Promise<Buffer> {
  const output = new PassThrough();
  const entries = Object.entries(files).map(([name, content]) => ({ name, content }));
  // Reader and writer must run together: with nobody reading, the stream could fill up and the
  // writer would wait for good.
  return (await Promise.all([buffer(output), streamZip(entries, () => output)]))[0];
}

const whole: Reply = (response) => response.end(archive);
/**
 * Promises the full length but sends two bytes and stays open, so that just the idle limit or an
 * abort ends the download.
 */
const stall: Reply = (response) => response.writeHead(200, { 'Content-Length': archive.length }).write('PK');
/**
 * Breaks the connection once the two bytes are written, to look like a network failure in
 * mid-transfer.
 */
const cut: Reply = (response) => response.write('PK', () => response.destroy());
const missing: Reply = (response) => response.writeHead(404).end();
const moved: Reply = (response) => response.writeHead(308, { Location: '/elsewhere' }).end();

/**
 * The default digest is computed from `archive` at the time of the call, so a test that alters the
 * archive must do so first. Otherwise the digest check would fail before anything is unpacked.
 */
function create({ sha256 = createHash('sha256').update(archive).digest('hex'), idleLimitMs = 60_000 } = {}) {
  const env = { ZEZAR_MCP_PACKAGE_URL: address, ZEZAR_MCP_PACKAGE_SHA256: sha256 };
  const installer = new MCPDownloader({ userDataFolder: folder, env, proxy, retryDelayMs: 1, idleLimitMs });
  const emit = vi.spyOn(installer, 'emit');
  return { installer, events: () => emit.mock.calls.map((call: readonly unknown[]) => call[0]).join(' ') };
}

it('installs at the third attempt, behind a redirect, and uninstalls', async () => {
  // The 404 and the broken connection use up two attempts. The redirect belongs to the third,
  // which fetches the fourth reply, hence two retry events.
  replies = [missing, cut, moved, whole];
  const { installer, events } = create();
  await installer.download();
  expect(events()).toBe(
    'download-start download-retry download-retry download-progress download-complete extract-start extract-complete install-complete',
  );
  expect(readdirSync(folder)).toEqual(['mcp-server']);
  expect(await installer.getInstallInfo()).toMatchObject({ installed: true, version: '2.0.0', size: 22 });

  rmSync(path.join(folder, 'mcp-server', 'package.json'));
  expect(await installer.getInstallInfo()).toMatchObject({ installed: true, version: 'unknown', size: null });
  await installer.uninstall();
  // The second call finds nothing to remove and must succeed all the same.
  await installer.uninstall();
  expect(readdirSync(folder)).toEqual([]);
});

it.each([
  [missing, {}, '下载失败（已重试3次）: 下载失败: HTTP 404'],
  [moved, {}, '重定向次数过多'],
  [stall, { idleLimitMs: 30 }, '下载超时（5分钟）- 请检查网络连接或代理设置'],
  [whole, { sha256: '00' }, '安装包校验失败'],
  [whole, { sha256: '' }, 'ZEZAR_MCP_PACKAGE_SHA256'],
])('leaves nothing after failure %#', async (reply, options, message) => {
  replies = [reply];
  const { installer, events } = create(options);
  await expect(installer.download()).rejects.toThrow(message);
  expect(events()).toMatch(/install-error$/);
  expect(readdirSync(folder)).toEqual([]);
});

it.each(['../evil', '/t/evil', '..\\evil'])(
  'unpacks nothing of an archive with the entry %s',
  async (name) => {
    // No honest writer makes such names.
    const honest = await pack({ ...FILES, 'xx/evil': 'x' });
    // The false names are as long as `xx/evil`, seven characters, so the lengths and offsets
    // inside the zip still fit. Latin-1 maps each byte to one character and back, which keeps the
    // binary data intact.
    archive = Buffer.from(honest.toString('latin1').replaceAll('xx/evil', name), 'latin1');
    await expect(create().installer.download()).rejects.toThrow(/invalid relative path|absolute path/);
    expect(readdirSync(folder)).toEqual([]);
  },
);

it('survives a damaged entry', async () => {
  archive = await pack({ 'a.txt': 'a'.repeat(10_000), ...FILES });
  const content = archive.indexOf('a.txt') + 'a.txt'.length;
  // Overwrites the eight bytes that follow the first occurrence of the name. The digest is taken
  // afterwards and matches, so the failure must come from unpacking.
  archive.fill(0xff, content, content + 8);
  await expect(create().installer.download()).rejects.toThrow(/invalid|incorrect/);
});

it('does not count half a package as installed, even over an old launcher', async () => {
  // A folder stands where the manifest file has to go, which makes unpacking fail on the way.
  const obstacle = path.join(folder, 'mcp-server', 'package.json');
  mkdirSync(obstacle, { recursive: true });
  const { installer } = create();
  writeFileSync(installer.getLauncherPath(), 'old');
  await expect(installer.download()).rejects.toThrow();
  expect(installer.isInstalled()).toBe(false);

  rmSync(obstacle, { recursive: true });
  await installer.download();
  expect(installer.isInstalled()).toBe(true);
});

it('gives up a download for a second one', async () => {
  replies = [stall, whole];
  const { installer } = create();
  // The expectation is attached at once, so the rejection is already handled when the second
  // download causes it.
  const first = expect(installer.download()).rejects.toThrow('安装已取消');
  // Waits until the first download has received `stall`; the second request then gets `whole`.
  await once(installer, 'download-progress');
  await installer.download();
  await first;
  expect([installer.isInstalled(), installer.isDownloading]).toEqual([true, false]);
});
