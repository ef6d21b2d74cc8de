/*
 * Runs a plugin inside the started program and checks what it reaches there: its command key,
 * storage, the assistant, the memory and speech recognition. The tests share one program, one data
 * folder and one model server, and they depend on their order, because the last one stops the
 * program. Most of them send a piece of code to the plugin's `run` command and look at the answer,
 * in which the result of the command wraps the result of the call made by the code.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { pluginPermissions } from '../../../common/types/plugins/plugin';
import { convertToWav } from '../../../core/services/stt/convertToWav';
import { removeFolder } from '../../support/cleanUp';
import { installModel, ModelHub } from '../../support/models/ModelHub';
import { HEARD } from '../../support/models/speechModel';
import { useModelServer } from '../../support/peers/useModelServer';
import { EVALUATOR, writeExpression, writePlugin } from '../../support/pluginFolder';
import { type Program, startProgram } from '../../support/program';
import { BridgeConversation } from '../../support/screens/assistant';
import { speakInto } from '../../support/spokenFiles';

/**
 * The promise returned on deactivation never settles; the last test needs that to show that
 * quitting doesn't wait for it forever.
 */
const SCRIPT = `
  ${EVALUATOR}
  runtime.registerCommand({ id: 'key', shortcut: 'Ctrl+Alt+J' }, () => runtime.storage.setItem('pressed', true));
  runtime.onDeactivate(() => new Promise(() => {}));`;

const server = useModelServer();
const hub = new ModelHub();
const folder = mkdtempSync(path.join(tmpdir(), 'zezar-plugins-'));
const pluginFolder = path.join(folder, 'plugins', 'p');
let program: Program;

/**
 * Reads `program` at the time of the call, because it is assigned in `beforeAll`.
 */
const ask = (member: string, ...args: unknown[]) => new BridgeConversation(program.page).ask(member, ...args);
/** Inside the plugin's thread. */
const run = (code: string) =>
  ask('pluginStore.executeCommand', 'p', 'run', writeExpression(pluginFolder, code), { timeoutMs: 60_000 });

// The hub has to listen, and the model and the plugin have to lie in the folder, before the
// program starts with both.
beforeAll(async () => {
  await hub.start();
  installModel(folder);
  writePlugin(pluginFolder, SCRIPT, {
    permissions: pluginPermissions,
    runtime: { timeout: 60_000 },
  });
  program = await startProgram({ userDataFolder: folder, env: { ZEZAR_MODEL_HOSTS: hub.url } });
  // Two empty objects match an array of exactly two entries, so this waits until `key` and `run`
  // are both registered.
  await vi.waitFor(async () => {
    expect(await ask('pluginStore.getDetails', 'p')).toMatchObject({ commands: [{}, {}] });
  }, 30_000);
});

// The program goes first, as it still uses the hub and the folder. After the last test it has been
// stopped already, so this is a second call.
afterAll(async () => {
  await program.stop();
  await hub.stop();
  await removeFolder(folder);
});

it('runs a command on its key, and answers the requests of its window', async () => {
  // A press that comes too early is lost, so each poll presses again; storing `true` twice changes
  // nothing.
  const pressed = async () => {
    await program.xdotool('key', 'ctrl+alt+j');
    return ask('pluginStore.request', 'p', 'storage', 'getItem', { key: 'pressed' });
  };
  await expect.poll(pressed).toEqual({ success: true, data: true });
});

it('reaches the assistant and the memory', async () => {
  const chat = "runtime.ai.chat([{ role: 'user', content: '你好' }])";
  // The command itself succeeds, and the refusal sits one level deeper, in the answer of `chat`.
  expect(await run(chat)).toMatchObject({ data: { success: false, error: 'AI功能未启用' } });
  await ask('ai.saveConfig', server.config());
  server.reply('早上好');
  expect(await run(chat)).toMatchObject({ data: { data: { content: '早上好' } } });

  await expect.poll(() => run('runtime.mem0.isAvailable()')).toMatchObject({ data: { available: true } });
  await run("runtime.mem0.add('me', 'I like coffee')");
  // The search shares no word with the stored sentence, so the hit has to come from its meaning.
  expect(await run("runtime.mem0.search('me', 'espresso')")).toMatchObject({
    data: { memories: [{ content: 'I like coffee' }] },
  });
});

it('has its own recordings written down, and no others', async () => {
  const { m4a, wav } = speakInto(path.join(folder, 'audio'));
  // The code for the plugin is a string, so the recording travels in it as base64. If the
  // conversion gives nothing, the buffer is empty and the comparison with the heard text fails.
  const bytes = Buffer.from((await convertToWav(m4a)) ?? []).toString('base64');
  await ask('stt.saveConfig', { enabled: true, provider: 'offline', language: 'english' });
  await ask('stt.prepareOffline');
  expect(await run(`runtime.stt.transcribe(Buffer.from('${bytes}', 'base64'))`)).toMatchObject({
    data: { data: { text: HEARD.en } },
  });
  // A path instead of bytes is refused, even though the plugin was given all of
  // `pluginPermissions`.
  expect(await run(`runtime.stt.transcribe(${JSON.stringify(wav)})`)).toMatchObject({
    error: expect.stringContaining('无权读取'),
  });
});

it('lets the program quit though it never finishes its own shutdown', async () => {
  await program.stop();
  expect(await program.exitCode).toBe(0);
});
