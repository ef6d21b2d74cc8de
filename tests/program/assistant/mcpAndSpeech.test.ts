import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StdioClientTransport } from '@modelcontextprotocol/sdk/client/stdio.js';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import { convertToWav } from '../../../core/services/stt/convertToWav';
import { removeFolder } from '../../support/cleanUp';
import { installModel, ModelHub } from '../../support/models/ModelHub';
import { HEARD } from '../../support/models/speechModel';
import { callMcpTool } from '../../support/peers/mcpClient';
import { useModelServer } from '../../support/peers/useModelServer';
import { type Program, startProgram } from '../../support/program';
import { speakInto } from '../../support/spokenFiles';

const folder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
const launcher = path.join(folder, 'mcp-server', 'mcp-server-launcher.js');
const hub = new ModelHub();
const modelServer = useModelServer();
let program: Program;
/**
 * Begun in beforeAll but awaited only in the second test. A failure is turned into a plain value
 * there, so it does not surface as an unhandled rejection in between and shows up in the second
 * test's expectation instead.
 */
let installing: Promise<unknown>;

/**
 * Builds the call as source text for the page: ask('stt.transcribe', 'audio/a.wav') runs
 * appBridge.stt.transcribe(...["audio/a.wav"]). The arguments therefore have to survive JSON.
 */
const ask = (request: string, ...args: unknown[]) =>
  program.page.evaluate(`appBridge.${request}(...${JSON.stringify(args)})`);

beforeAll(async () => {
  installModel(folder);
  await hub.start();
  program = await startProgram({
    userDataFolder: folder,
    env: { LC_ALL: 'zh_CN.UTF-8', ZEZAR_MODEL_HOSTS: hub.url },
  });
  await program.page.getByRole('listitem').first().waitFor();
  // Takes a while, which the first test has use for.
  installing = ask('mcp.install').catch((error) => error);
});
afterAll(async () => {
  // The folder goes last, since the program works in it until it has stopped.
  await Promise.all([program.stop(), hub.stop()]);
  await removeFolder(folder);
});

/**
 * Starts a server process of its own for each call and closes it when the calling test ends. The
 * error handler is set before connecting, so that trouble during the handshake is collected too.
 */
async function connect() {
  const client = new Client({ name: 'test', version: '1' });
  const strayLines: Error[] = [];
  client.onerror = (error) => strayLines.push(error);
  await client.connect(
    new StdioClientTransport({ command: process.execPath, args: [launcher], stderr: 'ignore' }),
  );
  onTestFinished(() => client.close());
  return { client, strayLines };
}

/** Answers the id of the note that it leaves. */
async function useEveryTool(): Promise<number> {
  // Queued for the ai_chat row below, which expects this very text.
  modelServer.reply('Hello there');
  const { client, strayLines } = await connect();
  const note = (await callMcpTool(client, 'create_note', { title: 'From outside', tags: 'mcp' })).data;
  const todo = (await callMcpTool(client, 'create_todo', { content: 'Call back' })).data;
  // Each row holds a tool, its arguments and a text that the answer must contain as JSON. The
  // order matters twice: later rows rely on earlier ones, as search_memories does on add_memory,
  // and the names must come in the order in which the server lists its tools.
  const calls: [string, Record<string, unknown>, string][] = [
    ['search_notes', { keyword: 'outside' }, note.sync_id],
    ['get_note', { id: note.id }, note.sync_id],
    ['update_note', { id: note.id, content: '外面写的' }, '外面写的'],
    ['list_notes', {}, note.sync_id],
    ['list_todos', {}, todo.sync_id],
    ['get_todos_by_quadrant', {}, todo.sync_id],
    ['update_todo', { id: todo.id, is_urgent: true }, '"is_urgent":1'],
    ['toggle_todo_complete', { id: todo.id }, '"is_completed":1'],
    ['ai_chat', { messages: [{ role: 'user', content: 'Hi' }] }, 'Hello there'],
    ['add_memory', { messages: 'I drink espresso daily' }, '记忆已添加'],
    ['search_memories', { query: 'coffee' }, 'I drink espresso daily'],
    ['list_tags', {}, '"mcp"'],
    ['get_notes_by_tag', { tag: 'mcp' }, note.sync_id],
  ];
  for (const [name, args, expected] of calls) {
    expect(JSON.stringify(await callMcpTool(client, name, args)), name).toContain(expected);
  }
  const listed = (await client.listTools()).tools.map(({ name }) => name);
  // The create tools are left out because they were called above. A tool that is added without a
  // row, or listed in another place, fails here.
  expect(listed.filter((name) => !name.startsWith('create_'))).toEqual(calls.map(([name]) => name));
  // Standard output carries the protocol, so a stray line of logging there would end up among
  // these errors.
  expect(strayLines).toEqual([]);
  return note.id;
}

it('writes recordings down with the offline model, beside the memory', async () => {
  const { m4a } = speakInto(path.join(folder, 'audio'));
  // Without a converted file an empty one is written, and the transcription below then fails its
  // expectation.
  writeFileSync(path.join(folder, 'audio', 'converted.wav'), (await convertToWav(m4a)) ?? '');
  const transcribe = (name: string) => ask('stt.transcribe', `audio/${name}.wav`);
  await ask('stt.saveConfig', { enabled: true, provider: 'offline', language: 'english' });
  // The model has not been fetched yet, so the request is answered with an error and not with a
  // download.
  expect(await transcribe('converted')).toMatchObject({ error: '请先到语音转文字设置下载离线模型' });

  expect(await ask('stt.prepareOffline')).toEqual({ success: true, data: { ready: true } });
  expect(readFileSync(path.join(folder, 'models/speech/ready.json'), 'utf8')).toBe(
    '{"model":"Xenova/whisper-tiny"}',
  );
  // Forgets the downloads so far. From here on the hub must not be asked again, which the last
  // line of this test checks.
  hub.requests.length = 0;
  await expect.poll(() => ask('mem0.status')).toMatchObject({ state: 'ready' });
  // Two requests at once: one is written down and the other turned away as busy. Either may come
  // first, so the order of the answers is left open.
  expect(await Promise.all([transcribe('converted'), transcribe('converted')])).toEqual(
    expect.arrayContaining([
      { success: true, data: { text: HEARD.en } },
      { success: false, error: '语音模型正在处理，请稍后再试' },
    ]),
  );
  // The bridge refuses this recording for its format, yet the button in the note further down gets
  // the words out of the same file.
  expect(await transcribe('spoken')).toMatchObject({
    error: '请选择 16kHz 单声道 WAV 音频，或在编辑器中录音',
  });

  await ask('stt.saveConfig', { enabled: true, provider: 'offline', language: 'auto' });
  await ask('notes.create', { title: 'Spoken', content: '![录音](audio/spoken.wav)' });
  await program.page.getByRole('listitem').getByText('Spoken', { exact: true }).click();
  await program.page.getByRole('button', { name: '转文字' }).click();
  await program.page.getByText(HEARD.zh).waitFor();
  expect(hub.requests).toEqual([]);
});

it('installs the MCP server, and every tool works beside the running program', async () => {
  expect(await installing).toMatchObject({ success: true });
  expect(await ask('mcp.getConfigPath')).toMatchObject({ data: { launcherPath: launcher } });
  await ask('ai.saveConfig', modelServer.config());
  // The note is changed through the server's process and read back through the program, so both
  // must work on the same database.
  expect(await ask('notes.getById', await useEveryTool())).toMatchObject({ data: { content: '外面写的' } });
});

it('quits in good order during a transcription', async () => {
  // With void the page does not hand back the promise, so this line returns while the
  // transcription is still going on.
  await program.page.evaluate("void appBridge.stt.transcribe('audio/converted.wav')");
  // Stopping before the model is busy would test an ordinary exit.
  await expect.poll(() => ask('stt.getConfig')).toMatchObject({ data: { offline: { busy: true } } });
  await program.stop();
  expect(await program.exitCode).toBe(0);
});

it('serves without the program, and without the inference runtime', async () => {
  await useEveryTool();
  // Comes after the full round of tools, which still needs the runtime for its memory rows.
  rmSync(path.join(folder, 'mcp-server/node_modules/@huggingface'), { recursive: true });
  const { client } = await connect();
  // One note from the round beside the program and one from the round just now.
  expect((await callMcpTool(client, 'get_notes_by_tag', { tag: 'mcp' })).data).toHaveLength(2);
  expect(await callMcpTool(client, 'add_memory')).toMatchObject({ error: 'Mem0Service not available' });
});

it('ends with its input, and with a failure when the database is no database', () => {
  // Empty input ends at once, which is the server's sign to close. The time limit keeps a server
  // that hangs from blocking the test.
  const run = () => spawnSync(process.execPath, [launcher], { input: '', encoding: 'utf8', timeout: 30_000 });
  expect(run()).toMatchObject({
    status: 0,
    stdout: '',
    stderr: expect.stringContaining('正在关闭 MCP Server'),
  });
  // 14 × 100 = 1400 bytes of text in place of the database. No later test could use the folder
  // after this.
  writeFileSync(path.join(folder, 'database/zezar.db'), 'not a database'.repeat(100));
  expect(run()).toMatchObject({
    status: 1,
    stdout: '',
    stderr: expect.stringContaining('[MCP Startup] 启动失败:'),
  });
});
