/*
 * Checks the program's folders, locale, quitting and restart. Most tests hand it a made-up
 * environment, an emitter in place of the process's signals and a mock for `exit`, so that
 * quitting leaves the test runner alive. Quitting runs on fake timers, which have to be advanced
 * by hand. The restart needs real processes, so it bundles a small script and reads what that
 * prints.
 */
import { spawn } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { build } from 'esbuild';
import { afterAll, afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { DesktopProgram, type DesktopProgramOptions } from './DesktopProgram';

const root = path.resolve(import.meta.dirname, '../../../..');
const home = mkdtempSync(path.join(os.tmpdir(), 'program-'));
afterAll(() => rmSync(home, { recursive: true, force: true }));

/**
 * `options` replace these defaults. The returned `exit` and `signals` are the ones made here, so a
 * test that passes its own must watch those instead.
 */
function createProgram(options: Partial<DesktopProgramOptions> = {}) {
  const signals = new EventEmitter();
  const exit = vi.fn<(code: number) => void>();
  const program = new DesktopProgram({
    root,
    isPackaged: true,
    platform: 'linux',
    env: { HOME: home },
    argv: ['node', '/opt/zezar/main.js'],
    exit,
    signals,
    ...options,
  });
  return { program, signals, exit };
}

describe('folders', () => {
  // A relative XDG_CONFIG_HOME is ignored, an empty choice falls back to the default, and of two
  // choices the last counts. In two words, the folder is the argument right after the option, not
  // the document behind it.
  test.each([
    ['by default', { HOME: home }, [], path.join(home, '.config/Zezar')],
    ['configured', { HOME: home, XDG_CONFIG_HOME: `${home}/x` }, [], path.join(home, 'x/Zezar')],
    ['configured wrongly', { HOME: home, XDG_CONFIG_HOME: 'x' }, [], path.join(home, '.config/Zezar')],
    ['chosen', { HOME: home }, [`--user-data-dir=${home}/数据 1`], path.join(home, '数据 1')],
    ['chosen in two words', { HOME: home }, ['--user-data-dir', `${home}/b`, 'a.md'], path.join(home, 'b')],
    [
      'chosen twice',
      { HOME: home },
      [`--user-data-dir=/nowhere`, `--user-data-dir=${home}/c`],
      path.join(home, 'c'),
    ],
    ['chosen without a value', { HOME: home }, ['--user-data-dir='], path.join(home, '.config/Zezar')],
  ])('user data %s', (_name, env, args, expected) => {
    const { program } = createProgram({ env, argv: ['node', 'main.js', ...args] });
    expect(program.getPath('userData')).toBe(expected);
    expect(program.getPath('logs')).toBe(path.join(expected, 'logs'));
    // Windows has no such bits, and keeps others out of the user's folders by itself.
    if (process.platform !== 'win32')
      expect(statSync(expected).mode & 0o077, 'others may not read it').toBe(0);
  });

  test('a relative user-data folder becomes absolute', () => {
    // Relative to the working directory of the test, so resolving it there must lead back to the
    // same folder.
    const relative = path.relative(process.cwd(), path.join(home, 'relative'));
    const { program } = createProgram({ argv: ['node', 'main.js', `--user-data-dir=${relative}`] });
    expect(program.getPath('userData')).toBe(path.join(home, 'relative'));
  });

  test('Linux: translated and moved user folders', () => {
    mkdirSync(path.join(home, '.config'), { recursive: true });
    // The first line is commented out and must not count. The last one holds escaped quotes, which
    // have to come out as plain ones. Downloads is left out on purpose of the list, so its default
    // under the home folder is expected.
    const settings = [
      '# XDG_DESKTOP_DIR="/wrong"',
      'XDG_DESKTOP_DIR="$HOME/桌面"',
      'XDG_DOCUMENTS_DIR="/data/My \\"docs\\""',
    ];
    writeFileSync(path.join(home, '.config/user-dirs.dirs'), settings.join('\n'));
    const { program } = createProgram();
    expect(program.getPath('desktop')).toBe(path.join(home, '桌面'));
    expect(program.getPath('documents')).toBe('/data/My "docs"');
    expect(program.getPath('downloads')).toBe(path.join(home, 'Downloads'));
  });
});

// An empty LC_ALL is passed over, and LC_MESSAGES goes before LANG. C and POSIX name no language,
// and in LC_ALL they hide a LANG that does.
test.each([
  [{ LANG: 'zh_CN.UTF-8' }, 'zh-CN'],
  [{ LC_ALL: '', LC_MESSAGES: 'en_US', LANG: 'zh_CN.UTF-8' }, 'en-US'],
  [{ LC_ALL: 'C.UTF-8', LANG: 'zh_CN.UTF-8' }, ''],
  [{ LANG: 'POSIX' }, ''],
  [{}, ''],
])('locale of %j', (env, expected) => {
  expect(createProgram({ env }).program.getLocale()).toBe(expected);
});

describe('quitting', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  test('each request can be refused; after one that is not, the desktop ends before the process', async () => {
    const { program, exit } = createProgram();
    // Checks the order from within: `exit` must not have been called when the teardown starts.
    const teardown = vi.fn(async () => expect(exit).not.toHaveBeenCalled());
    program.teardown = teardown;

    // Refuses the first request alone, as `once` removes the listener; the later ones go through.
    program.once('before-quit', (event) => event.preventDefault());
    program.quit();
    await vi.runAllTimersAsync();
    expect(exit).not.toHaveBeenCalled();

    program.quit();
    // Asking again while the program is already quitting must not tear down or exit a second time.
    program.quit();
    await vi.runAllTimersAsync();
    expect(teardown).toHaveBeenCalledOnce();
    expect(exit.mock.calls).toEqual([[0]]);
  });

  test('a desktop that hangs does not keep the program', async () => {
    const { program, exit } = createProgram();
    // Never settles, so `exit` can come from a time limit alone, which must lie within the 5
    // seconds below.
    program.teardown = () => new Promise(() => {});
    program.quit();
    await vi.advanceTimersByTimeAsync(5000);
    expect(exit).toHaveBeenCalledWith(0);
  });

  test('a signal asks to quit, a second one ends the program, but those of one moment are one', async () => {
    const { program, signals, exit } = createProgram();
    const asked = vi.fn();
    program.on('before-quit', (event) => {
      asked();
      // Each request is refused, so the program is still running when the second signal comes.
      event.preventDefault();
    });

    signals.emit('SIGTERM');
    // No time passes between the two, so they count as one request and do not end the program.
    signals.emit('SIGHUP');
    expect(asked).toHaveBeenCalledOnce();
    expect(exit).not.toHaveBeenCalled();

    // After 2 seconds the next signal counts as the second, and ends the program although quitting
    // is refused.
    await vi.advanceTimersByTimeAsync(2000);
    signals.emit('SIGTERM');
    expect(exit).toHaveBeenCalledOnce();
  });
});

test('a restart keeps the arguments and takes the single-instance lock over', async () => {
  const folder = mkdtempSync(path.join(home, 'restart-'));
  const script = path.join(folder, 'main.mjs');
  // The first run finds no mark, writes one and restarts; the second finds it and leaves. "asked"
  // or "still here" in the output would show that the restart asked for permission or returned.
  const contents = `
    import { existsSync, writeFileSync } from 'node:fs';
    import { DesktopProgram } from './DesktopProgram';
    const program = new DesktopProgram({ root: ${JSON.stringify(root)}, isPackaged: true });
    program.on('before-quit', () => console.log('asked'));
    const isFirst = await program.requestSingleInstanceLock();
    console.log(process.argv.at(-1), isFirst);
    const mark = program.getPath('userData') + '/restarted';
    if (existsSync(mark)) process.exit();
    writeFileSync(mark, '');
    program.relaunch();
    console.log('still here');
  `;
  // Lets the script import './DesktopProgram' from this folder, though it comes from a string.
  const stdin = { contents, resolveDir: import.meta.dirname };
  await build({ stdin, bundle: true, platform: 'node', format: 'esm', outfile: script });

  // The last argument has a space and Chinese characters, which the restart must hand on as one
  // piece.
  const args = [script, `--user-data-dir=${folder}/data`, '笔记 1.md'];
  const child = spawn(process.execPath, args, { stdio: ['ignore', 'pipe', 'inherit'] });
  // One line from each run: both saw the same last argument and both got the lock, so the first
  // had let go of it in time.
  expect(await text(child.stdout)).toBe('笔记 1.md true\n'.repeat(2));
});

// The variable counts when the program isn't packaged; a packaged one ignores it.
test('the store build can be tried in development only', () => {
  const env = { HOME: home, ZEZAR_SIMULATE_STORE: '1' };
  expect(createProgram({ env, isPackaged: false }).program.isStorePackage).toBe(true);
  expect(createProgram({ env, isPackaged: true }).program.isStorePackage).toBe(false);
});
