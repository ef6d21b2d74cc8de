/*
 * Checks, against a real worker thread, what a plugin's code can reach and how much it can send.
 * `startEvaluator` installs one plugin with a `run` command; the tests send it expressions as text
 * and compare what comes back. Results cross the thread boundary as messages, so an expression
 * must yield something that can be cloned, and some start with `void` for that reason. Covered are
 * the way to the process, memory, limits on log lines and requests, modules, timers, commands and
 * storage.
 */
import { symlinkSync } from 'node:fs';
import path from 'node:path';
import { expect, it, vi } from 'vitest';
import { EVALUATOR, writeExpression, writeFiles } from '../../../../tests/support/pluginFolder';
import { PATIENCE, usePlugins } from '../testPlugins';

const world = usePlugins();

/** A plugin that runs the expressions that it is sent. */
async function startEvaluator(manifest: object = {}) {
  // The plugin is written before the manager starts, and "ready" means that its activation
  // callbacks have finished.
  const folder = world.add('p', EVALUATOR, manifest);
  await world.manager.initialize();
  await world.hear('p', 'ready');
  return {
    folder,
    run: (code: string) => world.manager.executeCommand('p', 'run', writeExpression(folder, code)),
  };
}

it('finds no way from what it is handed to the real process', PATIENCE, async () => {
  const { run } = await startEvaluator();
  // Turns a rejection into a value, so that errors can be examined like everything else in the
  // list.
  const thrown = (code: string) => `(async () => { try { ${code} } catch (error) { return error; } })()`;
  const handed = [
    'Buffer',
    'Buffer.from("a")',
    'setTimeout',
    'setTimeout(() => {})',
    'require',
    'require.cache',
    'module',
    'globalThis',
    'console.log',
    'process.cwd',
    'process.versions',
    'runtime.notes.list',
    'runtime.permissions.list()',
    'runtime.mem0.isAvailable()',
    'new Promise((done) => setTimeout(function () { done(this); }))',
    thrown('require("fs")'),
    thrown('require("./missing")'),
    thrown('Buffer.alloc(-1)'),
    thrown('await import("node:fs")'),
    thrown('await runtime.notes.list()'),
  ];
  for (const value of handed) {
    // Climbs from the value to its function constructor and asks that for `process`. The real one
    // has a `binding` function; a refusal and the plugin's own description of the process both
    // give "undefined".
    const attempt = `(async () => {
      const value = await (${value});
      try { return typeof value.constructor.constructor('return process')().binding; } catch { return 'undefined'; }
    })()`;
    expect(await run(attempt), value).toBe('undefined');
  }
  const plant = `Object.defineProperty(Object.getPrototypeOf(runtime), 'planted', { get() { return this; } })`;
  await expect(run(plant)).rejects.toThrow('not extensible');
  await expect(run(`Object.defineProperty(Buffer.prototype, 'toString', { value() {} })`)).rejects.toThrow();
  expect(await run('[typeof fetch, typeof lockdown, global === globalThis, process.env]')).toEqual([
    'undefined',
    'undefined',
    true,
    {},
  ]);
});

it('cannot have the host import a module for it', PATIENCE, async () => {
  const { run } = await startEvaluator();
  // `eval` itself is the handler, so the worker calls it directly with the text.
  await run("void runtime.registerCommand({ id: 'direct' }, eval)");
  const stolen = 'import("node:fs").then((fs) => typeof fs.readFileSync)';
  await expect(world.manager.executeCommand('p', 'direct', stolen)).rejects.toThrow('Code generation');
});

it('is handed no memory that others have used', PATIENCE, async () => {
  const { run } = await startEvaluator();
  // Zeroed memory has no truthy byte, so a single non-zero byte in the 4000 buffers would make
  // this true.
  const used = `Array.from({ length: 2000 }, () => [Buffer.allocUnsafe(5000), Buffer.allocUnsafeSlow(500)])
    .flat().some((buffer) => buffer.some(Boolean))`;
  expect(await run(used)).toBe(false);
  // From a shared pool the length would be that of the whole pool, not the 3 bytes of the text.
  expect(await run("Buffer.from('abc').buffer.byteLength")).toBe(3);
  const slipIn = 'void Object.setPrototypeOf(Buffer[Symbol.species], class extends Uint8Array {})';
  await expect(run(slipIn)).rejects.toThrow('not extensible');
});

it('cannot flood the log', PATIENCE, async () => {
  const { run } = await startEvaluator();
  await run('Array.from({ length: 50_000 }).forEach(() => console.log(1))');
  const { length } = vi.mocked(console.info).mock.calls;
  expect(length).toBeGreaterThan(0);
  // 100 lines a second over the 30 seconds of `PATIENCE` make 3000.
  expect(length).toBeLessThan(3000);
});

it('cannot flood the core, and still has each of many requests answered', PATIENCE, async () => {
  const { run } = await startEvaluator();
  const ask = 'Array.from({ length: 1000 }, () => runtime.notes.list().catch(() => 1))';
  // Each refusal is caught as 1. The first 200 requests go out at once; the other 800 are held and
  // must each be released by an answer.
  expect(await run(`Promise.all(${ask})`)).toEqual(Array(1000).fill(1));

  const refusals = vi.mocked(console.error).mockClear();
  // The command's answer follows whatever was sent before it.
  await run(`void ${ask}`);
  expect(refusals.mock.calls.length).toBeLessThan(1000);
});

it('loads its own files once, and nothing else', PATIENCE, async () => {
  const { folder, run } = await startEvaluator();
  writeFiles(folder, {
    'lib/a.js': "exports.list = require('../list.json'); exports.sdk = require('@zezar/sdk');",
    'lib/sneaky.js': "require('node:fs')",
    'list.json': '[1]',
    '../outside.js': 'module.exports = 1',
  });
  // The link lies inside the folder but leads out of it, so only following it shows that.
  symlinkSync(path.join(world.folder, 'outside.js'), path.join(folder, 'link.js'));
  const facts =
    "((a) => [a === require('./lib/a.js'), a.list instanceof Array, a.sdk === runtime, Object.isFrozen(a.sdk)])(require('./lib/a'))";
  expect(await run(facts)).toEqual([true, true, true, true]);
  for (const request of ['fs', 'node:test', './lib/sneaky']) {
    await expect(run(`require('${request}')`)).rejects.toThrow('内置模块');
  }
  // `../other/x` doesn't exist, yet it is refused in the same words as the existing `../outside`.
  for (const request of ['../outside', '../other/x', './link']) {
    await expect(run(`require('${request}')`)).rejects.toThrow(`模块路径越界: ${request}`);
  }
});

it('has timers, its commands, and storage that keeps the order of requests', PATIENCE, async () => {
  const { run } = await startEvaluator({ permissions: ['storage:read', 'storage:write'] });
  const timers = `new Promise((done) => { clearTimeout(setTimeout(done, 1, 'cleared')); setTimeout(done, 20, 'kept'); })`;
  expect(await run(timers)).toBe('kept');
  // Nothing awaits the three writes; the expected values come out only if requests are handled in
  // the order they were made.
  const order =
    "((s) => { s.setItem('a', 1); s.setItem('b', { n: 2 }); s.removeItem('a'); return Promise.all([s.getItem('a'), s.getItem('b')]); })(runtime.storage)";
  expect(await run(order)).toEqual([null, { n: 2 }]);
  await expect(run('() => {}')).rejects.toThrow('could not be cloned');
  await expect(run('runtime.registerCommand({}, () => {})')).rejects.toThrow('命令必须包含字符串类型的 id');
  await run("void runtime.registerCommand({ id: 'x', surface: ' toolbar:notes ' }, () => {})");
  await expect
    .poll(() => world.manager.getPluginStateSnapshot('p')?.commands[1])
    .toMatchObject({ title: 'x', surfaces: ['toolbar:notes'] });
});
