import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StdioClientTransport } from '@modelcontextprotocol/sdk/client/stdio.js';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { NoteHistory, NoteVersion } from '../../../common/types/notes/noteHistory';
import { inProject } from '../../../scripts/paths.mjs';
import { callMcpTool } from '../../support/peers/mcpClient';
import { type Program, startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';

const patience = { timeout: 20_000 };
const client = new Client({ name: 'test', version: '1' });
let program: Program;
let page: Page;

beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  page = program.page;
  await page.getByRole('listitem').first().waitFor();
  await client.connect(
    new StdioClientTransport({
      command: process.execPath,
      args: [inProject('dist-core', 'mcp-server', 'mcp-server.js')],
      env: { ZEZAR_USER_DATA: program.userDataFolder },
      stderr: 'ignore',
    }),
  );
});
afterAll(async () => {
  await client.close();
  await program.stop();
});

const ask = <Data>(member: string, ...args: unknown[]) =>
  page.evaluate<Data>(`appBridge.notes.${member}(...${JSON.stringify(args)}).then(({ data }) => data)`);
const text = (name: string) => page.locator(RICH_TEXT).getByText(name);

async function openNote(title: string, content: string): Promise<number> {
  const { id } = await ask<{ id: number }>('create', { title, content });
  await page.getByRole('listitem').getByText(title, { exact: true }).click();
  await text(content).click();
  return id;
}
const readVersions = async (id: number) => {
  const { versions } = await ask<NoteHistory>('versions', id);
  return Promise.all(
    versions.map(async (version) => (await ask<NoteVersion>('version', id, version.id)).content),
  );
};

it('shows what another process writes, and keeps it when a key comes first', async () => {
  const id = await openNote('Shared', 'mine');
  await callMcpTool(client, 'update_note', { id, content: 'from the client' });
  await text('from the client').waitFor(patience);

  await text('from the client').click();
  await callMcpTool(client, 'update_note', { id, content: 'from the client again' });
  await page.keyboard.type('x');
  await page.evaluate('__flushEditorSaves()');
  await page.getByText('被替换的另一份内容已保留在「历史版本」中').waitFor();
  expect(await readVersions(id)).toEqual(['from the client again']);
});
