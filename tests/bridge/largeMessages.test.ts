import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, test, vi } from 'vitest';
import { findBrowser } from '../../core/shell/thread/browser/findBrowser.mjs';
import { endProcess } from '../support/childProcess';
import { servePage } from './pagesInBrowser';

const SIZE = 100_000_000;
/** Against hanging only: a busy computer must not make a test fail. */
const PATIENCE_MS = 100_000;

// `sendBytes` answers what the core made of its bytes.
const script = `
  async function sendBytes(size) {
    const bytes = new Uint8Array(size);
    [bytes[0], bytes[size - 1]] = [1, 2];
    try {
      const { buffer, constructor } = await appBridge.images.saveFromBuffer(bytes);
      return [constructor.name, buffer.byteLength, ...new Uint8Array(buffer).subarray(-2)];
    } catch ({ message }) {
      return message;
    }
  }`;

// A browser that test tools drive copies each message to them, which takes ten times as long. This one is a visitor.
test('100 MB cross as bytes, both ways', async () => {
  const echo = async (_id: number, _channel: string, [bytes]: readonly unknown[]) => {
    if (!(bytes instanceof Uint8Array)) throw new Error('No bytes');
    return bytes.fill(3, -1);
  };
  const { server, stop } = await servePage({ answer: echo, hear() {} }, '', script);
  server.admitWindow({ windowId: 1, page: 'index', query: {}, isFrameless: true, canStayOnTop: true });
  const isConnected = once(server, 'connected');

  const profile = mkdtempSync(path.join(tmpdir(), 'zezar-visitor-'));
  const flags = ['--headless', '--no-first-run', `--user-data-dir=${profile}`];
  if (process.getuid?.() === 0) flags.push('--no-sandbox');
  const browser = spawn(findBrowser() ?? '', [...flags, server.makeVisitorAddress(1)], { stdio: 'ignore' });
  try {
    await isConnected;
    // The bridge connects before the page's own script runs.
    await vi.waitFor(() => server.callPage(1, 'sendBytes', 10, PATIENCE_MS), PATIENCE_MS);
    expect(await server.callPage(1, 'sendBytes', SIZE, PATIENCE_MS)).toEqual(['Uint8Array', SIZE, 0, 3]);
    expect(await server.callPage(1, 'sendBytes', 3 * SIZE, PATIENCE_MS)).toBe('数据过大，无法传送');
  } finally {
    await endProcess(browser);
    await stop();
    // Helpers of the browser may write for a moment longer.
    await vi.waitFor(() => rmSync(profile, { recursive: true, force: true }), PATIENCE_MS);
  }
}, 300_000);
