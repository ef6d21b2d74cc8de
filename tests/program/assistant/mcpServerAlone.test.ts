/*
 * Checks that a database file put back while the MCP server is still connected stays as it was
 * copied, even after that server shuts down. The server is started twice on one folder, each time
 * to add a note, and the file is then opened directly to look at its soundness and its titles.
 */
import { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StdioClientTransport } from '@modelcontextprotocol/sdk/client/stdio.js';
import Sqlite from 'better-sqlite3';
import { expect, it, onTestFinished } from 'vitest';
import { inProject } from '../../../scripts/paths.mjs';
import { callMcpTool } from '../../support/peers/mcpClient';

it('writes nothing into an older database that is copied over its own right after a change', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const [file, older] = [path.join(folder, 'database', 'zezar.db'), path.join(folder, 'older.db')];
  const addNote = async (title: string) => {
    const client = new Client({ name: 'test', version: '1' });
    const args = [inProject('dist-core', 'mcp-server', 'mcp-server.js')];
    const env = { ZEZAR_USER_DATA: folder };
    await client.connect(
      new StdioClientTransport({ command: process.execPath, args, env, stderr: 'ignore' }),
    );
    // The content is 10,000 characters, about 30,000 bytes in UTF-8, so the change spreads over
    // several database pages.
    await callMcpTool(client, 'create_note', { title, content: title.repeat(10_000) });
    return client;
  };
  await (await addNote('旧')).close();
  copyFileSync(file, older);
  const client = await addNote('新');
  // The order is the point: the second client is still open here and closes only afterwards, when
  // leftovers of its change could reach the older file.
  copyFileSync(older, file);
  await client.close();

  const db = new Sqlite(file);
  // These hooks run in reverse order, so the database is closed before its folder is removed.
  onTestFinished(() => void db.close());
  expect(db.pragma('integrity_check', { simple: true })).toBe('ok');
  expect(db.prepare('SELECT title FROM notes').pluck().all()).toEqual(['旧']);
});
