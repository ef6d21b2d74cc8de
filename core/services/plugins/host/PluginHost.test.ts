/*
 * Runs small plugin scripts through a real PluginManager and checks how the host deals with
 * crashes, hangs, timeouts, shutdown and ingress. A test adds scripts to the shared `world`,
 * starts the manager, and then waits for events, as a thread gets ready or fails some time after
 * `initialize` has resolved. Besides events, the tests look at the restart waits recorded in
 * `world.waits` and at what commands return.
 */
import { expect, it, vi } from 'vitest';
import { PATIENCE, usePlugins } from '../testPlugins';

const world = usePlugins();
/**
 * Yields source text for the plugin's script, so a handler is passed as a string. The default one
 * returns its payload, which shows what reached the plugin.
 */
const command = (id: string, handler = '(payload) => payload') =>
  `runtime.registerCommand({ id: '${id}' }, ${handler});`;
const typesOf = (pluginId: string) =>
  world.events.filter((event) => event.pluginId === pluginId).map(({ type }) => type);
const commandsOf = (pluginId: string) =>
  world.manager.getPluginStateSnapshot(pluginId)?.commands.map(({ id }) => id);

it('restarts a crashing plugin three times, once for each crash, and harms no other', PATIENCE, async () => {
  // The error is thrown from a timer, so the script itself loads and registers `left` before the
  // crash.
  world.add('bad', `${command('left')} setTimeout(() => { throw new Error('boom'); });`);
  world.add('good', command('echo'));
  await world.manager.initialize();
  expect(await world.hear('bad', 'restart-failed')).toMatchObject({
    error: '插件崩溃次数过多，已停止自动重启: boom',
  });
  // Three restarts leave three pairs, and the first wait of a pair doubles: 1000, 2000, 4000. If
  // the error and the exit of one crash counted separately, the list would differ.
  expect(world.waits).toEqual([1000, 500, 2000, 500, 4000, 500]);
  expect(await world.manager.executeCommand('good', 'echo', 7)).toBe(7);

  // No thread is left to stop at this point, yet the command of the crashed plugin must still go.
  await world.manager.disablePlugin('bad');
  expect(commandsOf('bad')).toEqual([]);
  await expect(world.manager.executeCommand('bad', 'left')).rejects.toThrow('插件未运行或已禁用');
});

it('shows the errors of plugins that loop, are broken, or fail to activate', PATIENCE, async () => {
  world.add('loop', 'for (;;);', { runtime: { timeout: 100 } });
  world.add('syntax', '(');
  // The thrown object has a `toString` that can't be called, so making text of it would throw
  // again. The general message has to take its place.
  world.add('odd', 'setTimeout(() => { throw { toString: 1 }; });');
  world.add('refuses', "module.exports = (api) => api.onActivate(async () => { throw new Error('no'); });");
  await world.manager.initialize();
  expect(await world.hear('loop', 'error')).toMatchObject({ error: expect.stringContaining('timed out') });
  expect(await world.hear('syntax', 'error')).toMatchObject({ error: 'Unexpected end of input' });
  expect(await world.hear('odd', 'error')).toMatchObject({ error: '插件运行时发生未知错误' });
  // Looks at the snapshot inside the event, which keeps the status of that moment. The live state
  // turns to `stopped` when the thread ends.
  expect(await world.hear('refuses', 'error')).toMatchObject({
    plugin: { lastError: 'no', runtimeStatus: 'error' },
  });
  expect(typesOf('refuses')).not.toContain('ready');
});

it('tells an activation that loops from one that waits', PATIENCE, async () => {
  // The `await` puts `then` after the script's first synchronous run, so the loop must be caught
  // by the activation timeout and not by the one on the script.
  const activate = (rest: number, then: string) =>
    `runtime.onActivate(async () => { await new Promise((done) => setTimeout(done, ${rest})); ${then} });`;
  world.add('loops', activate(0, 'for (;;);'), { runtime: { timeout: 400 } });
  // Rests 1200 ms with a timeout of 400 ms and must still get ready, because a waiting thread
  // isn't a blocked one.
  world.add('waits', activate(1200, ''), { runtime: { timeout: 400 } });
  await world.manager.initialize();
  await world.hear('waits', 'ready');
  await expect
    .poll(() => world.events, PATIENCE)
    .toContainEqual(expect.objectContaining({ pluginId: 'loops', error: '插件激活超时' }));
});

it('lets no time run out while the user picks a file', PATIENCE, async () => {
  world.add('p', command('pick', '() => runtime.filesystem.pickFile()'), {
    permissions: ['filesystem:read'],
    runtime: { timeout: 2000 },
  });
  await world.manager.initialize();
  await world.hear('p', 'ready');
  vi.spyOn(world.dialogs, 'showOpenDialog').mockImplementation(async () => {
    // 2500 ms is longer than both limits of 2000 ms, so the command would be rejected if time ran
    // on while the dialog is open. A cancelled dialog yields null instead.
    await new Promise((resolve) => setTimeout(resolve, 2500));
    return { canceled: true, filePaths: [] };
  });
  expect(await world.manager.executeCommand('p', 'pick', {}, { timeoutMs: 2000 })).toBeNull();
});

it('ends a plugin that hangs, and takes that for no crash', PATIENCE, async () => {
  world.add('p', command('hang', '() => { for (;;); }'));
  await world.manager.initialize();
  await world.hear('p', 'ready');
  await expect(world.manager.executeCommand('p', 'hang', null, { timeoutMs: 50 })).rejects.toThrow(
    '插件命令执行超时',
  );
  await world.manager.cleanup();
  // The thread ends first and its commands go afterwards, the order in `PluginHost.endThread`.
  expect(typesOf('p').slice(-2)).toEqual(['stopped', 'command-unregistered']);
  // No recorded wait means that no restart was tried.
  expect(world.waits).toEqual([]);
});

it('deactivates last first, and runs again after a quick off and on', PATIENCE, async () => {
  const script = `${command('echo')}
    runtime.onDeactivate(() => runtime.mem0.isAvailable().catch((error) => console.warn(error.message)));
    runtime.onDeactivate(() => { console.warn('last'); throw 1; });`;
  world.add('p', script);
  await world.manager.initialize();
  await world.hear('p', 'ready');
  // Both calls are made in the same tick, so only the turns put off before on.
  await Promise.all([world.manager.disablePlugin('p'), world.manager.enablePlugin('p')]);
  // Compares the whole list of warnings, so a warning about an abnormal exit would fail the test
  // too.
  expect(vi.mocked(console.warn).mock.calls).toEqual([
    ['[Plugin:p]', 'last'],
    ['[Plugin:p]', '插件正在关闭，无法继续调用宿主 API'],
  ]);
  expect(await world.manager.executeCommand('p', 'echo', 1)).toBe(1);
  // Polled, as a command appears in the snapshot only after its key has been dealt with.
  await expect.poll(() => commandsOf('p')).toEqual(['echo']);
});

it('hands ingress to the first plugin that may take it', PATIENCE, async () => {
  const capabilities = { ingress: [{ kind: 'clip', command: 'take' }] };
  world.add('a', command('take', "() => 'a'"), { capabilities });
  // Plugin `a` declares the same ingress but lacks the permission, so `b` must be chosen.
  world.add('b', command('take'), { capabilities, permissions: ['ingress:receive'] });
  await world.manager.initialize();
  expect(await world.manager.resolveIngressHandler('clip')?.(1, 2)).toEqual({ payload: 1, context: 2 });
  expect(world.manager.resolveIngressHandler('other')).toBeNull();
});
